using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The player's votes: 1 for a like, -1 for a dislike. Posts without one are in no table.</summary>
public sealed partial class CommentsService
{
    private bool isInitializingVotes;

    /// <summary>Null until the first load has begun.</summary>
    public Dictionary<ulong, int>? MyCommentVotes { get; private set; }

    public Dictionary<ulong, int>? MyReplyVotes { get; private set; }

    /// <summary>Posts whose vote is on its way.</summary>
    public List<ulong> PendingCommentVotes { get; } = [];

    public List<ulong> PendingRepliesVotes { get; } = [];

    /// <summary>Whether the server's list of votes has been loaded.</summary>
    public bool HasInitializedVotes { get; private set; }

    public async Task InitializeVotesAsync(bool force = false)
    {
        if (HasInitializedVotes && !force)
            return;
        (isInitializingVotes, HasInitializedVotes) = (true, false);
        (MyCommentVotes, MyReplyVotes) = ([], []);
        try
        {
            if (await SendAsync(new() { MyVotes = true }, ResponseHandling.ShowError) is { } response)
                (MyCommentVotes, MyReplyVotes, HasInitializedVotes) = (response.MyCommentVotes ?? [], response.MyReplyVotes ?? [], true);
        }
        finally
        {
            isInitializingVotes = false;
        }
    }

    /// <summary>The player's vote as far as it is known; 0 before the first load.</summary>
    public int GetVote(StoryReply? post) => post is null ? 0 : (post.IsComment() ? MyCommentVotes : MyReplyVotes)?.GetValueOrDefault(post.ID) ?? 0;

    public async Task<int> GetVoteAsync(StoryReply post)
    {
        if (!isInitializingVotes)
            await InitializeVotesAsync();
        while (isInitializingVotes)
            await Wait.NextFrame();
        return GetVote(post);
    }

    /// <summary>Votes, or takes an equal vote back. The post's counts follow once the server has agreed.</summary>
    public async Task<bool> LikeAsync(StoryReply post, int value)
    {
        var pending = post.IsComment() ? PendingCommentVotes : PendingRepliesVotes;
        if (pending.Contains(post.ID))
            return false;
        var former = await GetVoteAsync(post);
        // Another call may have loaded the votes meanwhile.
        if (pending.Contains(post.ID))
            return false;
        var vote = former == value ? 0 : value;
        pending.Add(post.ID);
        try
        {
            var request = post.IsComment()
                ? new CommentsRequest { VoteComment = vote, CommentID = post.ID }
                : new CommentsRequest { VoteReply = vote, ReplyID = post.ID };
            if (await SendAsync(request) is null)
                return false;
        }
        finally
        {
            pending.Remove(post.ID);
        }

        post.UpVotes += (vote == 1 ? 1 : 0) - (former == 1 ? 1 : 0);
        post.DownVotes += (vote == -1 ? 1 : 0) - (former == -1 ? 1 : 0);
        var votes = (post.IsComment() ? MyCommentVotes : MyReplyVotes)!;
        if (vote == 0)
            votes.Remove(post.ID);
        else
            votes[post.ID] = vote;
        return true;
    }
}
