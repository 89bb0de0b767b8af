using Brindle;
using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Home;

public sealed class GreetingTests
{
    [Fact]
    public void Whatever_greets_the_player_comes_once_home_is_there_one_each_time_and_never_again()
    {
        using var played = new PlayedScreen("Home");
        var (scene, player, popups, reviews) = (played.Scene, played.Get<PlayerDataService>(), played.Popups, played.Get<ReviewQuestion>());
        scene.Run(1);
        Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());
        player.LocalSaveData!.SetClientVariables(new Dictionary<ClientVariable, string> { [ClientVariable.TutorialStatus] = $"{(int)TutorialStatus.EndDone}" });
        ComeBack();
        scene.Run(1);
        Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());
        player.User!.Created -= 86400;
        ComeBack();

        Pass<NotificationsPromptView>("Buttons/Later");
        StayAlone();
        ComeBack();
        Pass<ShowCaseView>("Buttons/Close");
        StayAlone();
        ComeBack();
        Pass<StoryShowCaseView>("Buttons/Close");
        // Other schools are met in wars, and those are for houses.
        StayAlone();
        Assert.Empty(player.LocalSaveData.ClusterInvitation ?? []);
        played.Game.Await(played.Get<HouseService>().CommandAsync(new() { GuildCreateName = "Late Tea" }));
        player.User!.Created -= 86400;
        ComeBack();
        Pass<ClusterInvitationView>("Panel/Close");
        played.Until(() => popups.GetCurrentPopup() is HomeCanvasView);
        Assert.Equal(["PostRound"], player.LocalSaveData.SummonSeenStopUTX!.Keys);
        Assert.Equal(["LowWater"], player.LocalSaveData.StorySeenStopUTX!.Keys);
        Assert.True(player.LocalSaveData.ClusterInvitation![player.Shard] > 0);

        ComeBack();
        scene.Run(2);
        Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());

        // The tower and the stories ask nothing. At home they are asked how they like it, once, and needn't answer.
        player.LocalSaveData.SetCustomLong("PlayTime", 30);
        reviews.HasMoment = true;
        ComeBack();
        played.Until(() => scene.Has("Confirm"));
        scene.Run(1);
        scene.Back();
        played.Until(() => popups.GetCurrentPopup() is HomeCanvasView);
        scene.Run(2);
        Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());
        reviews.HasMoment = true;
        ComeBack();
        scene.Run(2);
        Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());

        reviews.Status = null;
        reviews.HasMoment = true;
        ComeBack();
        played.Until(() => scene.Has("Confirm"));
        scene.Run(1);
        scene.Click("Confirm");
        played.Until(() => popups.GetCurrentPopup() is ReviewPromptView);

        void StayAlone()
        {
            played.Until(() => popups.GetCurrentPopup() is HomeCanvasView);
            scene.Run(2);
            Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());
        }

        void ComeBack()
        {
            _ = popups.ShowPopupOnTopAsync<BagView>();
            played.Until(() => popups.GetCurrentPopup() is BagView);
            scene.Run(1);
            scene.Click("Back");
            played.Until(() => popups.GetCurrentPopup() is not BagView);
        }

        void Pass<T>(string way)
        {
            played.Until(() => popups.GetCurrentPopup() is T);
            scene.Run(1);
            scene.Click(way);
            played.Until(() => popups.GetCurrentPopup() is not T);
        }
    }
}
