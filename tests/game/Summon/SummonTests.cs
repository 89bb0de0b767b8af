using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Summon;

public sealed class SummonTests
{
    /// <summary>What a player does: asks for ten, pays, skips the film, greets everybody, and finds them in the guest book.</summary>
    [Fact]
    public void Ten_invitations_are_paid_shown_and_written_down()
    {
        using var played = new PlayedScreen("Summon");
        var (scene, inventory) = (played.Scene, played.Get<INLInventoryProvider>());
        played.Until(() => scene.Has("Banner"));
        scene.Run(1);
        played.SavePicture("summon");
        Assert.Equal(3420, inventory.GetAmount("Currencies", "TotalStones"));

        scene.Click("Ten");
        played.Until(() => played.Popups.GetCurrentPopup() is SkippableGenericConfirmationPopupView);
        scene.Run(0.5);
        played.SavePicture("summon-question");
        scene.Click("Confirm");
        var view = played.Popups.FindTopPopup<SummonView>()!;
        played.Until(() => view.ViewModel.IsVideoPlaying && view.ViewModel.CanSkipVideo);
        scene.Run(0.5);
        played.SavePicture("summon-film");
        Assert.Equal(420, inventory.GetAmount("Currencies", "TotalStones"));

        scene.Click("Films/Skip");
        var seen = 0;
        while (true)
        {
            played.Until(() => played.Popups.GetCurrentPopup() is not SummonView);
            scene.Run(0.5);
            if (played.Popups.GetCurrentPopup() is SummonResultsView)
                break;
            if (seen++ == 0)
                played.SavePicture("summon-guest");
            scene.Click("Night");
            scene.Run(0.5);
        }
        Assert.Equal(10, seen);
        played.SavePicture("summon-results");
        var results = played.Top<SummonResultsView>().ViewModel;
        Assert.Equal(10, results.PackageItems.Count);

        scene.Click("Brought");
        played.Until(() => played.Popups.GetCurrentPopup() is RewardsLootView);
        scene.Run(1);
        scene.Click("Close");
        scene.Run(0.5);
        scene.Click("Brought");
        scene.Run(0.5);
        Assert.IsType<SummonResultsView>(played.Popups.GetCurrentPopup());
        scene.Click("Welcome");
        played.Until(() => view.ViewModel.CanDoSummon);

        scene.Click("GuestBook");
        played.Until(() => played.Popups.GetCurrentPopup() is SummonHistoryView { ViewModel.SpinResults: not null });
        scene.Run(1);
        played.SavePicture("summon-history");
        Assert.Equal(results.PackageItems.Select(x => x!.ItemName).Order(), Assert.Single(played.Top<SummonHistoryView>().ViewModel.SpinResults!).Types.Order());
        Assert.Empty(played.Complaints);
    }
}
