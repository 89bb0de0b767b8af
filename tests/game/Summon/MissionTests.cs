using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Summon;

public sealed class MissionTests
{
    /// <summary>Somebody trains, is told that a mission is done, goes there by the toast, and claims.</summary>
    [Fact]
    public void A_mission_moves_tells_so_and_pays_once()
    {
        using var game = new PlayedGame("SamplePlayer");
        game.Start();
        var (scene, missions, inventory) = (new GalleryScene(game.Host), game.Services.Resolve<MissionService>(), game.Services.Resolve<INLInventoryProvider>());
        var (popups, messenger) = (game.Services.Resolve<PopupFactory>(), game.Services.Resolve<IMessenger>());
        game.Until(() => popups.GetCurrentPopup() is not null);
        scene.Run(3);
        SavePicture("missions-home");
        Assert.IsType<HomeCanvasView>(popups.GetCurrentPopup());
        // Nobody is told of missions before the end of the tutorial.
        game.Await(game.Player.SetSaveClientVariables(ClientVariable.TutorialStatus, nameof(TutorialStatus.EndDone)));
        game.Await(missions.InitializeAsync());
        Assert.True(missions.IsLoaded);
        scene.Run(2);

        // While toasts are held back, as during a summon, the mission waits for its own.
        messenger.Send(NotificationBlockMessage.Block(NotificationOverlayType.MissionClaimed));
        var training = new ImproveCharacterRequest { Character = "CharDukAcademy", XpToSpend = Tables.CharXpAtLevel(111) - Tables.CharXpAtLevel(110) };
        game.Await(game.Services.Resolve<NetworkService>().Do(training).FetchAsync<ImproveResponse>());
        scene.Run(3);
        Assert.Null(scene.Find<MissionNotificationOverlayElement>("MissionToast").Item);
        messenger.Send(NotificationBlockMessage.Unblock(NotificationOverlayType.MissionClaimed));
        scene.Run(1);
        SavePicture("missions-toast");
        Assert.Equal("Done: Train characters by so many levels", scene.Text("MissionToast/Text"));

        scene.Click("MissionToast");
        game.Until(() => popups.GetCurrentPopup() is MissionView);
        scene.Run(2);
        var stones = inventory.GetAmount("Currencies", "TotalStones");
        var done = missions.LifetimeMissions!.FindIndex(x => x.Task == LifetimeMissionTask.CharLevelIncrease);
        Assert.Equal((0, true), (done, missions.IsClaimable(missions.LifetimeMissions[done])));
        scene.Click($"{done} Mission/Claim");
        game.Until(() => popups.GetCurrentPopup() is RewardsLootView);
        scene.Run(1);
        SavePicture("missions-claimed");
        scene.Click("Rewards/Content/Panel/Close");
        scene.Run(2);
        Assert.Equal(stones + 20, inventory.GetAmount("Currencies", "TotalStones"));
        Assert.Equal((1L, 25), (missions.Progress(Find()), Find().Goal));

        // One press for all that is left, and nothing twice.
        scene.Click("ClaimLifetime");
        game.Until(() => popups.GetCurrentPopup() is RewardsLootView);
        scene.Run(1);
        scene.Click("Rewards/Content/Panel/Close");
        scene.Run(2);
        SavePicture("missions-lifetime");
        Assert.False(missions.CanClaimAllLifetime);
        Assert.False(scene.Find<Button>("ClaimLifetime").Interactable);
        Assert.Empty(missions.BuildClaimableLifetimeMissions());

        void SavePicture(string name) => scene.SavePicture(Path.Combine(Path.GetDirectoryName(Engine.ContentFolder.Find())!, "artifacts", "pictures", $"{name}.png"));
        LifetimeMissionClient Find() => missions.LifetimeMissions!.Find(x => x.Task == LifetimeMissionTask.CharLevelIncrease)!;
    }
}
