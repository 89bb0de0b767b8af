using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Home;

public sealed class GreetingTests
{
    [Fact]
    public void Whatever_greets_the_player_comes_before_the_first_press_one_by_one_and_never_again()
    {
        using var played = new PlayedScreen("Home");
        var (scene, player, popups, reviews) = (played.Scene, played.Get<PlayerDataService>(), played.Popups, played.Get<ReviewQuestion>());
        var input = played.Game.Host.Part<EventSystem>().Blocks;
        scene.Run(1);
        Assert.IsType<HomeCanvasView>(played.Current);
        player.LocalSaveData!.SetClientVariables(new Dictionary<ClientVariable, string> { [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.EndDone}" });
        player.LocalSaveData.SetCustomLong("PlayTime", 60);
        ComeBack();

        Pass<NotificationsPromptView>("Buttons/Later");
        Pass<ShowCaseView>("Buttons/Close");
        played.Until(() => played.Current is StoryShowCaseView);
        scene.Run(1);
        Assert.Equal("All Episodes", scene.Text("Buttons/Read/Content/Label"));
        Pass<StoryShowCaseView>("Buttons/Close");
        played.Until(() => played.Current is HomeCanvasView);
        // The next start begins with the news and shows one more announcement.
        _ = popups.ShowPopupOnTopAsync<LoginPopupsView>();
        Pass<NewsLoginView>("Claim");
        Pass<ClusterInvitationView>("Panel/Close");
        played.Until(() => played.Current is HomeCanvasView);
        Assert.Equal(["PostRound"], player.LocalSaveData.SummonSeenStopUTX!.Keys);
        Assert.Equal(["LowWater"], player.LocalSaveData.StorySeenStopUTX!.Keys);
        Assert.True(player.LocalSaveData.ClusterInvitation![player.Shard] > 0);

        ComeBack();
        scene.Run(2);
        Assert.IsType<HomeCanvasView>(played.Current);

        // Players are asked once how they like the game, and needn't answer.
        reviews.ShowAsync().Forget();
        played.Until(() => scene.Has("Confirm"));
        scene.Run(1);
        scene.Back();
        played.Until(() => played.Current is HomeCanvasView);
        scene.Run(2);
        Assert.IsType<HomeCanvasView>(played.Current);
        reviews.ShowAsync().Forget();
        scene.Run(2);
        Assert.IsType<HomeCanvasView>(played.Current);

        reviews.Status = null;
        reviews.ShowAsync().Forget();
        played.Until(() => scene.Has("Confirm"));
        scene.Run(1);
        scene.Click("Confirm");
        played.Until(() => played.Current is ReviewPromptView);

        void ComeBack()
        {
            _ = popups.ShowPopupOnTopAsync<BagView>();
            played.Until(() => played.Current is BagView);
            scene.Run(1);
            scene.Click("Back");
            // Screens that open by themselves do so before the home screen accepts a press.
            played.Until(() => played.Current is not BagView && !input.IsBlocked);
        }

        void Pass<T>(string way)
        {
            played.Until(() => !input.IsBlocked && played.Current is not LoginPopupsView);
            Assert.IsType<T>(played.Current);
            scene.Run(1);
            scene.Click(way);
            played.Until(() => played.Current is not T);
        }
    }
}
