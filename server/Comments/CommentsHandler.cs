using Brindle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Comments on stories. Players can change only their own posts, and only for half an hour.</summary>
internal sealed class CommentsHandler : RequestHandler<CommentsRequest, CommentsResponse>
{
    private const int PageSize = 20;
    private const int MostPages = 100;
    private const int MostPostsPerDay = 100;
    private const int MostNewThreadsPerDay = 50;
    private const int MostReplies = 500;

    public override CommentsResponse Answer(CommentsRequest request, Call call)
    {
        var (world, uid) = (call.World, call.Player.Uid);
        var response = new CommentsResponse();
        if (request.MyVotes)
            (response.MyCommentVotes, response.MyReplyVotes) = (world.Get<Votes>(uid).Comments, world.Get<Votes>(uid).Replies);
        if (request.PostComment)
            response.CreatedID = Write(request.Text, ThreadOf(request.StoryID, call), call);
        if (request.PostReply)
            response.CreatedID = Write(request.Text, Post.RepliesTo(Comment(request.CommentID, world).Id), call);
        if (request.EditComment == 1)
            Edit(Comment(request.CommentID, world), request.Text, APIExceptionConstants.COMMENT_TOO_OLD, call);
        if (request.EditReply == 1)
            Edit(Reply(request.ReplyID, world), request.Text, APIExceptionConstants.REPLY_TOO_OLD, call);
        if (request.DeleteComment)
            Delete(Comment(request.CommentID, world), call);
        if (request.DeleteReply)
            Delete(Reply(request.ReplyID, world), call);
        if (request.VoteComment is { } vote)
            Vote(Comment(request.CommentID, world), vote, world.Get<Votes>(uid), x => x.Comments, call);
        if (request.VoteReply is { } replyVote)
            Vote(Reply(request.ReplyID, world), replyVote, world.Get<Votes>(uid), x => x.Replies, call);
        if (request.ListComments)
            List(request, response, call);
        if (request.ListReplys)
            response.Replies = [.. Read<StoryReply>(Post.RepliesTo(Comment(request.CommentID, world).Id), byAge: true, call).Take(MostReplies).Reverse()];
        return response;
    }

    private static void List(CommentsRequest request, CommentsResponse response, Call call)
    {
        var thread = ThreadOf(request.StoryID, call);
        LetNeighboursBegin(thread, request.StoryID!, call);
        var page = Math.Clamp(request.CommentsPageNumber, 0, MostPages);
        response.Comments = [.. Read<StoryComment>(thread, request.SortByAge, call).Skip(page * PageSize).Take(PageSize)];
        foreach (var comment in response.Comments)
            comment.ReplyCount = Post.Count(Post.RepliesTo(comment.ID), call.World);
        if (request.CommentsCount)
            response.CommentsCount = Post.Count(thread, call.World);
    }

    /// <summary>The posts that the player may see. They are cut into pages afterwards: the game takes an empty page for the end.</summary>
    private static IEnumerable<T> Read<T>(string thread, bool byAge, Call call)
        where T : StoryReply, new()
    {
        var blocked = Blocks.Of(call.Player.Uid, call.World);
        return Post.In(thread, byAge, call.World).Select(x => Post.Find(x, call.World)?.Describe<T>(x, call.World))
            .OfType<T>().Where(x => !blocked.Contains(x.Uid!));
    }

    /// <summary>Fills an empty thread with comments of neighbours before its first reader sees it.</summary>
    private static void LetNeighboursBegin(string thread, string story, Call call)
    {
        const string Threads = "threads read first";
        var neighbours = call.World.Survey(Standings.In(call.Player.ProfileSeen.Shard, Standing.Neighbours)).Select(x => x.Member).ToArray();
        if (neighbours.Length == 0 || Post.Count(thread, call.World) > 0 || call.Player.Used(Threads, Period.Day) >= MostNewThreadsPerDay)
            return;
        call.Player.Use(Threads, MostNewThreadsPerDay, Period.Day);
        var texts = call.Content.Neighbours.Texts[Neighbours.LanguageOf(call.Player.ProfileSeen.Shard, call)];
        var lines = texts.CommentsOn.GetValueOrDefault(story, texts.Comments).ToArray();
        call.Chance.Shuffle(neighbours);
        call.Chance.Shuffle(lines);
        foreach (var (uid, line) in neighbours.Zip(lines).Take(call.Chance.Next(3, 9)))
        {
            var id = Post.Write(uid, line, thread, call.World, call.Now - call.Chance.Next(3600, 3 * (int)Constants.SECONDS_IN_DAY));
            var post = Post.Find(id, call.World)!;
            post.UpVotes = call.Chance.Next(12);
            post.Save(id, call.World);
        }
    }

    private static ulong Write(string? text, string thread, Call call)
    {
        call.Player.Use("posts", MostPostsPerDay, Period.Day);
        return Post.Write(call.Player.Uid, PublicText.Check(text, Writing.Comment, call), thread, call.World, call.Now);
    }

    private static void Edit((ulong Id, Post Post) target, string? text, string tooOld, Call call)
    {
        RequireOwn(target.Post, call);
        if (!new StoryReply { Utx = target.Post.Utx }.CanEdit())
            throw new Refusal(tooOld);
        (target.Post.Text, target.Post.Edited) = (PublicText.Check(text, Writing.Comment, call), true);
        target.Post.Save(target.Id, call.World);
    }

    private static void Delete((ulong Id, Post Post) target, Call call)
    {
        RequireOwn(target.Post, call);
        target.Post.Delete(target.Id, call.World);
    }

    private static void Vote((ulong Id, Post Post) target, int vote, Votes votes, Func<Votes, Dictionary<ulong, int>> kind, Call call)
    {
        if (vote is < -1 or > 1)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        var before = kind(votes).GetValueOrDefault(target.Id);
        target.Post.UpVotes += (vote == 1 ? 1 : 0) - (before == 1 ? 1 : 0);
        target.Post.DownVotes += (vote == -1 ? 1 : 0) - (before == -1 ? 1 : 0);
        target.Post.Save(target.Id, call.World);
        if (vote == 0)
            kind(votes).Remove(target.Id);
        else
            kind(votes)[target.Id] = vote;
        call.World.Store(call.Player.Uid, votes);
    }

    private static void RequireOwn(Post post, Call call)
    {
        if (post.Uid != call.Player.Uid)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
    }

    private static (ulong Id, Post Post) Comment(ulong? id, World world) =>
        Existing(id, world, isReply: false) ?? throw new Refusal(APIExceptionConstants.COMMENT_DELETED);

    private static (ulong Id, Post Post) Reply(ulong? id, World world) =>
        Existing(id, world, isReply: true) ?? throw new Refusal(APIExceptionConstants.REPLY_DELETED);

    private static (ulong, Post)? Existing(ulong? id, World world, bool isReply) =>
        id is not null && Post.Find(id.Value, world) is { } post && post.Thread.StartsWith("Replies ", StringComparison.Ordinal) == isReply
            ? (id.Value, post) : null;

    private static string ThreadOf(string? story, Call call)
    {
        if (EventsHandler.FamiliesOf(call).FirstOrDefault(x => x.Name == story) is not { } family)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (family.DisableComments)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        return Post.ThreadOf(family.Name, Neighbours.LanguageOf(call.Player.ProfileSeen.Shard, call));
    }
}
