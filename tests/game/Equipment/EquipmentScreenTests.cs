using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Through what a player sees, against a real world server.</summary>
public sealed class EquipmentScreenTests : IDisposable
{
    private readonly PlayedScreen played = new("Home");

    public void Dispose() => played.Dispose();

    private TrainingViewModel Training => played.Popups.FindTopPopup<TrainingView>()!.ViewModel;

    [Theory]
    [InlineData("PostCard")]
    [InlineData("MainAccessory")]
    [InlineData("SubAccessoryPerfume")]
    public void A_piece_is_raised_and_taken_apart_and_is_so_after_a_restart(string place)
    {
        Train("CharOstAcademy");
        played.Scene.Click("EquipBest");
        played.Scene.Run(0.5);
        Click(place);
        played.SavePicture($"equipment/{place}");
        var level = Now;
        played.Scene.Press("Raise");
        played.Scene.Run(1.5);
        played.Scene.Release();
        played.SavePicture($"equipment/{place}Raised");
        Assert.True(Now > level, $"Level {level} became {Now}.");

        Click("ToRank");
        var gold = Gold;
        Click("Raise");
        Assert.Equal(2, Now);
        Assert.True(Gold < gold);
        Click("ToTakeApart");
        played.SavePicture($"equipment/{place}Apart");
        Click("TakeApart");
        Click("TakeApart");
        Assert.Equal((1, gold), (Now, Gold));
        Click("Close");
        AssertKept();
        Assert.Empty(played.Complaints);
    }

    [Theory]
    [InlineData("PostCard")]
    [InlineData("MainAccessory")]
    [InlineData("SubAccessoryPerfume")]
    public void A_piece_is_taken_off_after_its_last_improvement_and_is_so_after_a_restart(string place)
    {
        Train("CharOstAcademy");
        played.Scene.Click("EquipBest");
        played.Scene.Run(0.5);
        Click(place);
        Click("Raise");
        Click("TakeOff");
        played.Until(() => played.Popups.GetCurrentPopup() is TrainingView);
        var character = Training.Details!.Instance;
        Assert.Null(place switch { "PostCard" => character.PostCard, "MainAccessory" => character.MainAccessory, _ => (CommonEquipable?)character.SubAccessories?[0] });
        AssertKept();
        Assert.Empty(played.Complaints);
    }

    [Fact]
    public void Research_awakening_and_a_gem_are_kept_until_the_card_is_taken_apart()
    {
        Train("CharOstAcademy");
        var inventory = played.Get<INLInventoryProvider>();
        var gems = inventory.GetAmount(InventoryCategory.FreeGems, "GemMoss5");
        played.Get<TrainingService>().AddRequest<AdjustGemsRequest, AdjustGemsResponse>(new() { Mob = "CharOstAcademy", PostCard = true, Gems = ["", "GemMoss5", ""] }, null);
        played.Until(() => Training.PostCardDetails is { GemsCount: 1 });
        Click("PostCard");
        foreach (var step in new[] { "ToHistory", "ToArcane", "ToAwakening" })
        {
            Click(step);
            Click("Raise");
            Assert.Equal(1, Now);
        }
        Click("ToTakeApart");
        Click("TakeApart");
        Click("Close");
        Assert.True(Training.PostCardDetails is { HistoryLevel: 0, ArcaneLevel: 0, GemsCount: 0, Awakening: 1 });
        AssertKept();
        Assert.Equal(gems, played.Get<INLInventoryProvider>().GetAmount(InventoryCategory.FreeGems, "GemMoss5"));
        Assert.Empty(played.Complaints);
    }

    [Fact]
    public void Another_postcard_takes_over_the_rank_of_the_old_one_with_its_last_improvement()
    {
        Train("CharOstAcademy");
        Click("PostCard");
        var old = Training.PostCardDetails!.ModelType;
        Click("ToRank");
        Click("Raise");
        Click("Swap");
        var picker = played.Popups.FindTopPopup<GenericPostCardSelectView>()!;
        picker.DoSelect(picker.ViewModel.PostCards.ToList().FindIndex(x => x.CanEquip && x.ModelType != old));
        picker.SaveAndExit();
        played.Scene.Run(0.5);
        Assert.Equal(2, Now);
        Click("Raise");
        Click("Close");
        Assert.NotEqual(old, Training.PostCardDetails!.ModelType);
        Assert.Equal(2, Training.PostCardDetails.PeculiarityRank);
        AssertKept();
        Assert.Empty(played.Complaints);
    }

    [Fact]
    public void A_spirit_takes_another_in_and_the_other_is_gone()
    {
        Train("CharOstAcademy");
        Click("ToSpirits");
        Click("EquipBestSpirits");
        Click("SpiritA");
        played.SavePicture("equipment/spirit");
        var inventory = played.Get<INLInventoryProvider>();
        var (xp, others) = (Training.Details!.Instance.Spirit![0]!.Xp, inventory.GetSpirits().Count());
        Click("Merge");
        played.Popups.FindTopPopup<GenericSpiritSelectView>()!.DoSelect(0);
        played.Popups.FindTopPopup<GenericSpiritSelectView>()!.SaveAndExit();
        played.Scene.Run(0.5);
        Click("Close");
        Assert.True(Training.Details!.Instance.Spirit![0]!.Xp > xp);
        Assert.Equal(others - 1, inventory.GetSpirits().Count());
        AssertKept();
        Assert.Empty(played.Complaints);
    }

    private int Now => int.Parse(played.Scene.Text("Levels/Now"));
    private long Gold => played.Get<INLInventoryProvider>().GetAmount(InventoryCategory.Currencies, Constants.GOLD);

    private void Click(string button)
    {
        played.Scene.Click(button);
        played.Scene.Run(0.5);
    }

    private void Train(string name)
    {
        played.Get<PopupNavigation>().Navigate("Training", []);
        played.Until(() => played.Popups.GetCurrentPopup() is TrainingView { ViewModel.Details: not null });
        played.Scene.Run(0.5);
        Training.SelectModelType(Enumerable.Range(0, Training.Mobs.Count).First(x => Training.Mobs[x].ModelType == name));
    }

    private void AssertKept()
    {
        var character = Training.Details!.Instance;
        played.Until(() => ((PlayerInventoryProvider)played.Get<INLInventoryProvider>()).Transactions.Count == 0);
        played.Game.OpenPage("Home");
        Assert.True(character.ContentsAreEqual(played.Game.Player.MonsterData[character.ModelType]), "The character is not as it was left.");
    }
}
