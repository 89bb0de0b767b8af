using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;

namespace Nightlore;

/// <summary>Tells that a post was deleted, by the player or by somebody else.</summary>
public sealed class CommentDeleted(StoryReply reply)
{
    public StoryReply StoryReply => reply;
}

/// <summary>
/// Sends and fetches comments on seasons. It remembers what the player has written, changed, deleted and voted while the game runs,
/// so that a thread that is fetched again shows it at once.
/// </summary>
[GameService]
public sealed partial class CommentsService(
    NetworkService networkService, PlayerProfile player, TimeService timeService, ShardService shardService, IMessenger messenger) : IGameEntryStartAsync
{
    private const int CountStaysFresh = 60;

    /// <summary>Ids of posts without an answer, by place and text. The server may have them, and posts once for each id.</summary>
    private readonly Dictionary<(string Place, string Text), string> unanswered = [];

    /// <summary>Number of comments by story, and until when it counts as fresh.</summary>
    public Dictionary<string, (int Count, long Expiry)> CommentsCountCache { get; } = [];

    /// <summary>Texts that couldn't be posted after their screen was closed, by place.</summary>
    public Dictionary<string, string> LeftBehind { get; } = [];

    public List<ulong> DeletedComments { get; } = [];
    public List<ulong> DeletedReplies { get; } = [];

    /// <summary>The player's edited texts by post.</summary>
    public Dictionary<ulong, string> EditedComments { get; } = [];

    public Dictionary<ulong, string> EditedReplies { get; } = [];

    /// <summary>Language of the shard, which all its players share.</summary>
    public string Language => shardService.ShardLanguage(player.Shard);

    public Task OnGameStartAsync() => Task.CompletedTask;

    /// <summary>Fetches one page, without deleted posts. Pages count from 0.</summary>
    public async Task<(List<StoryComment> Comments, int Count, bool Success)> LoadCommentsAsync(
        string storyID, int commentsPageNumber, bool sortByAge, bool getCommentsCount, ResponseHandling responseHandling)
    {
        var (count, expiry) = CommentsCountCache.GetValueOrDefault(storyID);
        var asksCount = getCommentsCount && expiry < timeService.NowUTX;
        var response = await SendAsync(
            new()
            {
                ListComments = true, StoryID = storyID, Lang = Language, CommentsPageNumber = commentsPageNumber,
                SortByAge = sortByAge, CommentsCount = asksCount
            }, responseHandling);
        if (response is null)
            return ([], 0, false);
        if (asksCount)
        {
            count = response.CommentsCount;
            CommentsCountCache[storyID] = (count, timeService.NowUTX + CountStaysFresh);
        }
        var comments = response.Comments ?? [];
        ShowEdits(comments, EditedComments);
        return (comments, count, true);
    }

    /// <summary>Fetches all replies in one answer; there are no pages.</summary>
    public async Task<(List<StoryReply>? Replies, bool Success)> LoadRepliesAsync(StoryComment? comment)
    {
        if (comment is null)
            return (null, false);
        if (await SendAsync(new() { ListReplys = true, CommentID = comment.ID }, ResponseHandling.ShowError) is not { } response)
            return ([], false);
        var replies = response.Replies ?? [];
        ShowEdits(replies, EditedReplies);
        return (replies, true);
    }

    /// <summary>The posted comment, or null when the server has refused it.</summary>
    public async Task<StoryComment?> SendCommentAsync(string storyID, string text)
    {
        text = text.Trim();
        if (await PostAsync(storyID, new() { PostComment = true, StoryID = storyID, Lang = Language, Text = text }) is not { } response)
            return null;
        // Without a known number the expiry stays in the past, and the next page fetches the number.
        var (count, expiry) = CommentsCountCache.GetValueOrDefault(storyID);
        CommentsCountCache[storyID] = (count + 1, expiry);
        return Write<StoryComment>(response.CreatedID, text);
    }

    public async Task<StoryReply?> SendReplyAsync(StoryComment? comment, string text)
    {
        if (comment is null)
            return null;
        text = text.Trim();
        var response = await PostAsync($"{comment.ID}", new() { PostReply = true, CommentID = comment.ID, Lang = Language, Text = text });
        return response is null ? null : Write<StoryReply>(response.CreatedID, text);
    }

    public async Task<bool> EditComment(StoryReply post, string text)
    {
        var isComment = post.IsComment();
        var request = isComment
            ? new CommentsRequest { EditComment = 1, CommentID = post.ID, Text = text }
            : new CommentsRequest { EditReply = 1, ReplyID = post.ID, Text = text };
        if (await SendAsync(request) is null)
            return false;
        (isComment ? EditedComments : EditedReplies)[post.ID] = SanitizeComments(text);
        return true;
    }

    public async Task<bool> DeleteCommentAsync(string storyID, StoryReply post)
    {
        if (await SendAsync(new() { DeleteComment = true, StoryID = storyID, CommentID = post.ID }) is null)
            return false;
        Forget(post);
        if (CommentsCountCache.TryGetValue(storyID, out var known))
            CommentsCountCache[storyID] = (Math.Max(known.Count - 1, 0), known.Expiry);
        return true;
    }

    public async Task<bool> DeleteReplyAsync(StoryComment? comment, StoryReply? reply)
    {
        if (comment is null || reply is null || await SendAsync(new() { DeleteReply = true, CommentID = comment.ID, ReplyID = reply.ID }) is null)
            return false;
        Forget(reply);
        return true;
    }

    /// <summary>
    /// Masks words in the player's own text as the server will. The server receives the original. All else stays as written:
    /// it comes back when the player edits the post.
    /// </summary>
    public string SanitizeComments(string text) => CommonUtils.MaskWords(text, CommentWords.All);

    private T Write<T>(ulong id, string text) where T : StoryReply, new() => new()
    {
        ID = id, Text = SanitizeComments(text), Uid = player.Uid, Username = player.CustomName, Favorite = player.Icon, Utx = timeService.NowUTX,
    };

    private static void ShowEdits<T>(List<T> posts, Dictionary<ulong, string> edits) where T : StoryReply
    {
        foreach (var post in posts)
        {
            if (edits.TryGetValue(post.ID, out var text))
                (post.Text, post.Edited) = (text, true);
        }
    }

    private void Forget(StoryReply post)
    {
        (post.IsComment() ? DeletedComments : DeletedReplies).Add(post.ID);
        // The same words may be posted anew.
        unanswered.Clear();
        messenger.Send(new CommentDeleted(post));
    }

    private async Task<CommentsResponse?> PostAsync(string place, CommentsRequest request)
    {
        var post = (place, request.Text!);
        if (!unanswered.TryGetValue(post, out var id))
            unanswered.Add(post, id = CallHeader.CreateId());
        var response = await SendAsync(request, ResponseHandling.ShowError, id);
        if (response is not null)
            unanswered.Remove(post);
        return response;
    }

    /// <summary>The response; null after an error. A post that its author has deleted meanwhile leaves the lists.</summary>
    private async Task<CommentsResponse?> SendAsync(
        CommentsRequest request, ResponseHandling handling = ResponseHandling.BlockInput | ResponseHandling.ShowError, string? id = null)
    {
        var call = networkService.Do(request);
        if (id is not null)
            call = call.WithCallId(id);
        var response = await (handling == ResponseHandling.None ? call.AskQuietly() : call.ResponseHandling(handling)).FetchAsync<CommentsResponse>();
        if (response?.ExpectedErrorKey == APIExceptionConstants.COMMENT_DELETED && request.CommentID is { } comment)
            Forget(new StoryComment { ID = comment });
        else if (response?.ExpectedErrorKey == APIExceptionConstants.REPLY_DELETED && request.ReplyID is { } reply)
            Forget(new() { ID = reply });
        return response is { IsErroredOrMaintenance: false } ? response : null;
    }
}
