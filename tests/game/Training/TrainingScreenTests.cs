using Brindle;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

public sealed class TrainingScreenTests
{
    [Fact]
    public void A_character_is_raised_and_dressed_and_is_so_after_a_restart()
    {
        using var played = new PlayedScreen("Home");
        played.Scene.Click("Training");
        played.Until(() => played.Popups.GetCurrentPopup() is TrainingView { ViewModel.Details: not null });
        played.Scene.Run(0.5);
        var training = played.Top<TrainingView>().ViewModel;
        training.SelectModelType(Enumerable.Range(0, training.Mobs.Count).First(x => training.Mobs[x].Level == 27));
        var (name, power) = (training.Details!.ModelType, training.Details.Power);

        played.Scene.Click("LevelUp");
        played.Scene.Run(0.5);
        played.Scene.Click("Raise");
        played.Scene.Press("Raise");
        played.Scene.Run(3);
        played.Scene.Release();
        var level = int.Parse(played.Scene.Text("Levels/Now"));
        Assert.InRange(level, 32, 49);
        played.Scene.Click("Close");
        played.Scene.Run(0.5);
        Assert.Equal(level, training.Details.Level);
        played.Scene.Click("EquipBest");
        played.Scene.Run(0.5);
        Assert.True(training.Details.Power > power);
        played.Until(() => played.Get<INLInventoryProvider>() is PlayerInventoryProvider { Transactions.Count: 0 });
        played.Scene.Run(0.5);
        Assert.Empty(played.Complaints);

        var (seeds, worn) = (Seeds(), training.Details.Instance);
        played.Game.OpenPage("Home");
        var after = played.Game.Player.MonsterData[name];
        Assert.True(worn.ContentsAreEqual(after), "The character is not as it was left.");
        Assert.Equal(seeds, Seeds());

        long Seeds() => played.Get<INLInventoryProvider>().GetAmount(InventoryKeys.ImproveItem("ExpSeed"));
    }
}
