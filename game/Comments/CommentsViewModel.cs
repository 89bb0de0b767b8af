using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Comments on a season, the most liked or the newest first. Each change replaces <see cref="Comments"/>, so that all
/// rows show it.
/// </summary>
public partial class CommentsViewModel(PlayerProfile player, PopupFactory popupFactory, CommentsService commentsService, FriendsService friends)
    : VisualViewModelBase, IRecipient<CommentDeleted>
{
    private const double SecondsUntilNextTry = 5;

    /// <summary>Null until the first answer.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowLoading))] private List<StoryReply>? comments;

    /// <summary>Number of comments on the season.</summary>
    [ObservableProperty] private int commentsCount;
    [ObservableProperty] private EventFamilyDetails? eventFamilyDetails;

    /// <summary>Whether the player may write: the screen is ready, and no post is being sent.</summary>
    [ObservableProperty] private bool canSubmitComment;

    private bool isLoadingPage;
    private bool isLoadingVotes;
    private int nextPage;

    /// <summary>Whether the last page has been loaded.</summary>
    private bool finishedPages;

    /// <summary>
    /// Whether a page of this order has been loaded. The player's own comment doesn't count: after a failed first load the others' are still missing.
    /// </summary>
    private bool hasLoaded;
    private bool isAskingAgain;
    private OtherOrder? cached;

    /// <summary>A changed text that didn't reach the server.</summary>
    private (StoryReply Post, string Text)? lostEdit;

    private sealed record OtherOrder(HashSet<ulong> Ids, List<StoryReply> Comments, int NextPage, bool FinishedPages, bool HasLoaded);

    public string StoryID => EventFamilyDetails?.Name ?? "";
    public bool IsSortedByAge { get; private set; }
    public virtual bool IsLoadingPage { get => isLoadingPage; protected set => SetLoading(ref isLoadingPage, value, nameof(IsLoadingPage)); }
    public virtual bool IsLoadingVotes { get => isLoadingVotes; protected set => SetLoading(ref isLoadingVotes, value, nameof(IsLoadingVotes)); }
    public bool ShowLoading => IsLoadingVotes || IsLoadingPage && Comments is not { Count: > 0 };

    /// <summary>True when there are no comments yet.</summary>
    public bool IsEmpty => CanSubmitComment && hasLoaded && !IsLoadingPage && Comments is { Count: 0 };

    /// <summary>What the player's posts here belong to.</summary>
    protected virtual string Place => StoryID;
    protected CommentsService Service => commentsService;
    protected PopupFactory PopupFactory => popupFactory;

    /// <summary>Ids of all comments in the list. Pages shift while others write, and may bring a comment twice.</summary>
    protected HashSet<ulong> CommentsIds { get; set; } = [];

    protected CommentsContentProvider? ContentsProvider { get; set; }

    public override void OnViewModelConstructorFinished()
    {
        base.OnViewModelConstructorFinished();
        viewMessenger.Register(this);
    }

    public async Task InitializeAsync(EventFamilyDetails? details, CommentsContentProvider provider)
    {
        (ContentsProvider, EventFamilyDetails) = (provider, details);
        await LoadVotesAsync();
        CommentsIds = [];
        await LoadCommentsAsync(0, sortByAge: false);
        CanSubmitComment = true;
        AskAgainAsync().Forget();
    }

    public virtual async Task LoadCommentsAsync(int page, bool sortByAge)
    {
        if (IsLoadingPage || finishedPages)
            return;
        IsLoadingPage = true;
        try
        {
            var (loaded, count, success) = await commentsService.LoadCommentsAsync(StoryID, page, sortByAge, getCommentsCount: CommentsCount == 0,
                isAskingAgain ? ResponseHandling.None : ResponseHandling.ShowError);
            if (!success)
                return;
            hasLoaded = true;
            CommentsCount = Math.Max(CommentsCount, count);
            loaded.RemoveAll(x => !CommentsIds.Add(x.ID));
            finishedPages = loaded.Count == 0;
            Comments ??= [];
            if (finishedPages)
                return;
            nextPage++;
            List<StoryReply> shown = [.. Comments ?? [], .. loaded.Where(x => !IsDeleted(x))];
            // The number may be older than the page.
            CommentsCount = Math.Max(CommentsCount, shown.Count);
            Publish(shown);
        }
        finally
        {
            IsLoadingPage = false;
        }
    }

    public void LoadNextPage() => LoadCommentsAsync(nextPage, IsSortedByAge).Forget();

    public void SortByPopular() => SortAsync(byAge: false).Forget();

    public void SortByAge() => SortAsync(byAge: true).Forget();

    /// <summary>False when the text could not be posted, and should stay in the field. A restore code should not.</summary>
    public async Task<bool> SendMessage(string text)
    {
        if (TextValidation.HoldsCode(text, player.RCode))
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync("CommentsRCodeWarning").Forget();
            return true;
        }
        if (await SendMessageAsync(text))
            return true;
        if (Leaving.IsCancellationRequested)
            commentsService.LeftBehind[Place] = text;
        return false;
    }

    /// <summary>The text that couldn't be posted here after the player had left; null if there is none.</summary>
    public string? TakeLeftBehind() => commentsService.LeftBehind.Remove(Place, out var text) ? text : null;

    public override void OnReturned()
    {
        base.OnReturned();
        Publish([.. (Comments ?? []).Where(x => !IsBlocked(x))]);
    }

    public override void OnExited()
    {
        base.OnExited();
        viewMessenger.UnregisterAll(this);
    }

    public void Receive(CommentDeleted message) => ReceiveCommentDeleted(message.StoryReply);

    protected virtual void ReceiveCommentDeleted(StoryReply post)
    {
        if (!Remove(post))
            return;
        CommentsCount = Math.Max(CommentsCount - 1, 0);
    }

    protected virtual async Task<bool> SendMessageAsync(string text)
    {
        CanSubmitComment = false;
        try
        {
            if (await commentsService.SendCommentAsync(StoryID, text) is not { } comment)
                return false;
            // Sent again after its answer was lost, it may have come with a page meanwhile.
            if (CommentsIds.Add(comment.ID))
                CommentsCount++;
            if (cached?.Ids.Add(comment.ID) == true)
                cached.Comments.Insert(0, comment);
            Publish([comment, .. (Comments ?? []).Where(x => !IsSame(x, comment))]);
            ContentsProvider?.GoToSelected(comment);
            return true;
        }
        finally
        {
            CanSubmitComment = true;
        }
    }

    /// <summary>The notice that follows removes the comment from the list.</summary>
    protected virtual Task DeleteCommentAsync(StoryReply post) => commentsService.DeleteCommentAsync(StoryID, post);

    protected async Task LoadVotesAsync()
    {
        IsLoadingVotes = true;
        try
        {
            await commentsService.InitializeVotesAsync();
        }
        finally
        {
            IsLoadingVotes = false;
        }
    }

    /// <summary>Repeats a failed first load silently; the player has seen the error once.</summary>
    protected async Task AskAgainAsync()
    {
        if (isAskingAgain)
            return;
        isAskingAgain = true;
        while (!hasLoaded && !Leaving.IsCancellationRequested)
        {
            await Wait.Seconds(SecondsUntilNextTry);
            if (!hasLoaded && !Leaving.IsCancellationRequested)
                await LoadCommentsAsync(0, IsSortedByAge);
        }
        isAskingAgain = false;
    }

    protected void Publish(List<StoryReply>? changed = null) => Comments = [.. changed ?? Comments ?? []];

    /// <summary>Ids of comments and replies may be equal, so the kind is compared, too.</summary>
    protected bool Remove(StoryReply post)
    {
        if (Comments is null || Comments.RemoveAll(x => IsSame(x, post)) == 0)
            return false;
        Publish();
        return true;
    }

    partial void OnCanSubmitCommentChanged(bool value) => OnPropertyChanged(nameof(IsEmpty));

    partial void OnCommentsChanged(List<StoryReply>? value) => OnPropertyChanged(nameof(IsEmpty));

    protected static bool IsSame(StoryReply one, StoryReply other) => one.ID == other.ID && one.IsComment() == other.IsComment();

    /// <summary>The comment's copies in both orders.</summary>
    private IEnumerable<StoryReply> Find(StoryReply post) => (Comments ?? []).Concat(cached?.Comments ?? []).Where(x => IsSame(x, post));

    /// <summary>The server leaves out whom the player blocks. This is for players who were blocked since.</summary>
    protected bool IsBlocked(StoryReply post) => post.Uid is { } author && friends.IsBlocked(author);

    private bool IsDeleted(StoryReply post) => commentsService.DeletedComments.Contains(post.ID);

    private void SetLoading(ref bool field, bool value, string name)
    {
        if (!SetProperty(ref field, value, name))
            return;
        OnPropertyChanged(nameof(ShowLoading));
        OnPropertyChanged(nameof(IsEmpty));
    }

    private async Task SortAsync(bool byAge)
    {
        if (IsSortedByAge == byAge)
            return;
        IsSortedByAge = byAge;
        await ChangeSort();
    }

    /// <summary>Keeps the list of the order that is left, and continues the other one where it was.</summary>
    private async Task ChangeSort()
    {
        var left = new OtherOrder(CommentsIds, Comments ?? [], nextPage, finishedPages, hasLoaded);
        var next = cached ?? new([], [], 0, false, false);
        cached = left;
        (CommentsIds, nextPage, finishedPages, hasLoaded) = (next.Ids, next.NextPage, next.FinishedPages, next.HasLoaded);
        Publish([.. next.Comments.Where(x => !IsDeleted(x) && !IsBlocked(x))]);
        if (!hasLoaded)
            await LoadCommentsAsync(0, IsSortedByAge);
        ContentsProvider?.GoToTop();
        AskAgainAsync().Forget();
    }

    /// <summary>Votes on several posts may be in progress at once.</summary>
    [RelayCommand(AllowConcurrentExecutions = true)]
    private async Task LikeComment((StoryReply Post, int Vote) like)
    {
        if (!await commentsService.LikeAsync(like.Post, like.Vote))
            return;
        foreach (var shown in Find(like.Post))
            (shown.UpVotes, shown.DownVotes) = (like.Post.UpVotes, like.Post.DownVotes);
        Publish();
    }

    [RelayCommand]
    private async Task EditComment(StoryReply post)
    {
        if (await popupFactory.ShowPopupOnTopAsync<CommentEditTextInputView>("CommentEditPopupTitle") is not { } popup)
            return;
        var known = lostEdit is { } lost && IsSame(lost.Post, post) ? lost.Text : post.Text;
        if (await popup.GetTextAsync(known) is not { IsSuccess: true, Value: { Length: > 0 } text })
            return;
        if (TextValidation.HoldsCode(text, player.RCode))
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync("CommentsRCodeWarning").Forget();
            return;
        }
        lostEdit = (post, text);
        if (!await commentsService.EditComment(post, text))
            return;
        lostEdit = null;
        foreach (var shown in Find(post))
            (shown.Text, shown.Edited) = (commentsService.SanitizeComments(text), true);
        Publish();
    }

    [RelayCommand]
    private async Task DeleteComment(StoryReply post)
    {
        if (await popupFactory.ShowConfirmationPopupOnTopAsync("DeleteCommentTitle", "DeleteCommentMessage", "DeleteCommentConfirm",
            "DeleteCommentCancel", kind: QuestionKind.Loss))
        {
            await DeleteCommentAsync(post);
        }
    }

    [RelayCommand]
    private Task OpenProfile(StoryReply post) => NavigateUserProfile.NavigateAsync(post.Uid, player, popupFactory);
}
