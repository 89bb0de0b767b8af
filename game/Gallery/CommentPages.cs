/*
 * Opens the comment screens on the thread of one sample season. The replies and report pages load
 * that thread through the comments service and use its first comment, so they need a world that
 * answers and at least one comment.
 */
using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Comments", "Screens")]
public sealed class CommentsPage() : ScreenPage("Comments", static _ => [Season])
{
    /// <summary>
    /// Built anew at each read; the name is what ties it to the thread, as FirstCommentAsync loads
    /// by it.
    /// </summary>
    internal static EventFamilyDetails Season => new(new() { Name = "LowWater", Events = [] }, [], []);

    internal static async Task<StoryComment> FirstCommentAsync(IComponentContext services)
    {
        var (thread, _, _) = await services.Resolve<CommentsService>()
            .LoadCommentsAsync(Season.Name, 0, sortByAge: false, getCommentsCount: false, ResponseHandling.ShowError);
        return thread.FirstOrDefault() ?? throw new InvalidOperationException("Nobody has written anything below the season.");
    }
}

/// <summary>The first comment of the thread, with an answer to it.</summary>
[Gallery("Replies", "Screens")]
public sealed class RepliesPage() : ScreenPage("Replies")
{
    /// <summary>
    /// Overrides HandAsync because its arguments have to be awaited. Each run sends another reply.
    /// </summary>
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var comment = await CommentsPage.FirstCommentAsync(services);
        // The comment was loaded before the reply existed, so its count is raised by hand, and not
        // when sending gave null.
        if (await services.Resolve<CommentsService>().SendReplyAsync(comment, "It is a bird. That is its only face.") is not null)
            comment.ReplyCount++;
        return [comment, CommentsPage.Season, true];
    }
}

/// <summary>About the author of the first comment.</summary>
[Gallery("BlockOrReportUser", "Screens")]
public sealed class BlockOrReportUserPage() : ScreenPage("BlockOrReportUser")
{
    /// <summary>
    /// Passes the author's id, not the comment.
    /// </summary>
    protected override async Task<object?[]> HandAsync(IComponentContext services) => [(await CommentsPage.FirstCommentAsync(services)).Uid];
}
