/*
 * Holds one comment as the first row and its replies below it, on top of the list, sending and
 * deleting of the base class. InitializeAsync loads the votes, publishes the comment alone and
 * then appends the replies, which arrive in one answer. The comment object is shared with the
 * screen below, so each change to the number of replies is written to its ReplyCount as well as to
 * CommentsCount. Deleting the comment or blocking its author closes the screen.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A comment, which is the same object as on the screen below, and its replies, the oldest first.</summary>
public sealed class RepliesViewModel(PlayerProfile player, PopupFactory popupFactory, CommentsService commentsService, FriendsService friends)
    : CommentsViewModel(player, popupFactory, commentsService, friends)
{
    private StoryComment mainComment = null!;
    /// <summary>
    /// True while a reply is being sent; it keeps the screen open if the comment is deleted
    /// meanwhile.
    /// </summary>
    private bool isSending;

    /// <summary>
    /// The comment itself is one row, so replies are there only from a count of 2.
    /// </summary>
    public bool ShowLoadingReplies => IsLoadingVotes || IsLoadingPage && Comments is not { Count: > 1 };

    /// <summary>
    /// Keys unsent texts by comment, so a reply left behind returns only under the same comment.
    /// </summary>
    protected override string Place => $"{mainComment.ID}";

    public override bool IsLoadingPage
    {
        get => base.IsLoadingPage;
        protected set
        {
            base.IsLoadingPage = value;
            // The base setter announces its own loading properties, but doesn't know this one.
            OnPropertyChanged(nameof(ShowLoadingReplies));
        }
    }

    public override bool IsLoadingVotes
    {
        get => base.IsLoadingVotes;
        protected set
        {
            base.IsLoadingVotes = value;
            OnPropertyChanged(nameof(ShowLoadingReplies));
        }
    }

    public async Task InitializeAsync(StoryComment comment, EventFamilyDetails? details, CommentsContentProvider provider)
    {
        (ContentsProvider, mainComment, EventFamilyDetails) = (provider, comment, details);
        await LoadVotesAsync();
        Publish([comment]);
        // The comment's ID stays out of the set, because a reply may have the same number and
        // would be dropped as a duplicate.
        CommentsIds = [];
        CommentsCount = comment.ReplyCount;
        await LoadCommentsAsync(0, sortByAge: false);
        CanSubmitComment = true;
    }

    /// <summary>All replies come in one answer, so there are no pages.</summary>
    public override async Task LoadCommentsAsync(int page, bool sortByAge)
    {
        IsLoadingPage = true;
        try
        {
            var (replies, success) = await Service.LoadRepliesAsync(mainComment);
            if (!success)
                return;
            // With 5 replies announced, 4 received and 1 of these deleted here, 3 are shown and
            // the count becomes 3.
            var shown = replies!.Where(x => CommentsIds.Add(x.ID) && !Service.DeletedReplies.Contains(x.ID)).ToList();
            // The comment's own number is older, and includes replies of blocked players.
            CommentsCount = mainComment.ReplyCount = shown.Count;
            Publish([.. Comments ?? [], .. shown]);
        }
        finally
        {
            IsLoadingPage = false;
        }
    }

    /// <summary>Whoever has blocked the comment's author doesn't see the replies alone.</summary>
    public override void OnReturned()
    {
        // Counted before the base call filters the list. With the comment and 4 replies there are
        // 5 rows; if 3 remain, ReplyCount falls from 4 to 2.
        var before = Comments?.Count ?? 0;
        base.OnReturned();
        if (IsBlocked(mainComment))
            PopupFactory.ClosePopupOnTopAsync().Forget();
        else if (Comments!.Count < before)
        {
            CommentsCount = mainComment.ReplyCount = Math.Max(mainComment.ReplyCount - (before - Comments.Count), 0);
            Publish();
        }
    }

    protected override async Task<bool> SendMessageAsync(string text)
    {
        (CanSubmitComment, isSending) = (false, true);
        try
        {
            if (await Service.SendReplyAsync(mainComment, text) is not { } reply)
                return false;
            // A reply that is already in the list isn't counted again; its old copy is replaced by
            // the new one at the end.
            if (CommentsIds.Add(reply.ID))
                CommentsCount = ++mainComment.ReplyCount;
            Publish([.. (Comments ?? []).Where(x => !IsSame(x, reply)), reply]);
            ShowLastAsync().Forget();
            return true;
        }
        finally
        {
            (CanSubmitComment, isSending) = (true, false);
        }
    }

    protected override Task DeleteCommentAsync(StoryReply post) =>
        post.IsComment() ? base.DeleteCommentAsync(post) : Service.DeleteReplyAsync(mainComment, post);

    protected override void ReceiveCommentDeleted(StoryReply post)
    {
        if (post.IsComment())
        {
            // A reply that comes too late stays in the field, where it can be copied.
            if (post.ID == mainComment.ID && !isSending)
                PopupFactory.ClosePopupOnTopAsync().Forget();
        }
        else if (Remove(post))
        {
            // Remove has published the list with the old number, so it is published again after
            // the change.
            CommentsCount = mainComment.ReplyCount = Math.Max(mainComment.ReplyCount - 1, 0);
            Publish();
        }
    }

    private async Task ShowLastAsync()
    {
        await Wait.NextFrame();
        ContentsProvider?.GoToBottom();
    }
}
