using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Comments;

public sealed class ReportTests
{
    [Fact]
    public void A_player_is_reported_once_and_blocked_only_by_a_yes()
    {
        using var played = new PlayedScreen("BlockOrReportUser");
        var popup = played.Top<BlockOrReportUserConfirmationPopupView>();
        var answer = popup.WaitForUserInputAsync();
        played.Scene.Click("Report");
        played.Until(() => played.Scene.Has("Warning"));
        played.Scene.Run(1);
        Assert.Equal("Noted", played.Scene.Text("Warning/Content/Panel/Title"));
        played.Scene.Click("Warning/Content/Panel/Confirm");
        played.Until(() => !played.Scene.Has("Warning"));
        Assert.True(popup.ViewModel.Reported);
        played.Game.Await(popup.ViewModel.HandleReportAsync(popup.Uid));
        Assert.Single(played.Game.Asked, static x => x == "UserSettingsRequest");
        Assert.False(answer.IsCompleted);

        played.Scene.Run(0.5);
        played.Scene.Click("Buttons/Cancel");
        played.Game.Await(answer);
        Assert.False(answer.Result);
        Assert.Empty(played.Complaints);
    }
}
