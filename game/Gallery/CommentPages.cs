using Autofac;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

[Gallery("Comments", "Screens")]
public sealed class CommentsPage() : ScreenPage("Comments", static _ => [Season])
{
    internal static EventFamilyDetails Season => new(new() { Name = "LowWater", Events = [] }, [], []);
}

/// <summary>The first comment of the thread, with an answer to it.</summary>
[Gallery("Replies", "Screens")]
public sealed class RepliesPage() : ScreenPage("Replies")
{
    protected override async Task<object?[]> HandAsync(IComponentContext services)
    {
        var comments = services.Resolve<CommentsService>();
        var (thread, _, _) = await comments.LoadCommentsAsync(CommentsPage.Season.Name, 0, sortByAge: false, getCommentsCount: false, ResponseHandling.ShowError);
        var comment = thread[0];
        if (await comments.SendReplyAsync(comment, "It is a bird. That is its only face.") is not null)
            comment.ReplyCount++;
        return [comment, CommentsPage.Season, true];
    }
}

[Gallery("BlockOrReportUser", "Screens")]
public sealed class BlockOrReportUserPage() : ScreenPage("BlockOrReportUser", static _ => ["nobody"]);
