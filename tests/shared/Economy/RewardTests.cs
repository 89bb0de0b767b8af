using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Economy;

public class RewardTests
{
    [Fact]
    public void Merged_rewards_add_up_and_leave_their_sources_alone()
    {
        var gift = new PackagePayout { RootPackage = "Gift" };
        gift.AddCurrency("Gold", 5);
        gift.AddMob("CharDovAcademy");
        gift.AddFame(2);
        PackagePayout? sum = null;

        PackagePayout.SetOrAddPayout(ref sum, gift);
        PackagePayout.SetOrAddPayout(ref sum, gift);
        sum.AddPayout(gift, 0);
        sum.AddPayout(gift, -1);
        sum.AddPayout(gift, 2);

        Assert.Equal((20, 4, 8), (sum.Currency!["Gold"], sum.Mobs!.Count, sum.Fame));
        Assert.Equal((5, 1, 2), (gift.Currency!["Gold"], gift.Mobs!.Count, gift.Fame));

        sum.AddPayout(sum);
        Assert.Equal((40, 8), (sum.Currency["Gold"], sum.Mobs.Count));
    }

    [Fact]
    public void The_first_sources_are_named_and_the_rest_are_many_more()
    {
        var sum = new PackagePayout();
        foreach (var name in "ABCDEFG") sum.AddPayout(new PackagePayout { RootPackage = name.ToString() });

        Assert.Equal("A", sum.RootPackage);
        Assert.Equal(["B", "C", "D", "E", "AndManyMore"], sum.AllSources);
        Assert.Null(new PackagePayout(sum).AllSources);
    }

    [Fact]
    public void Every_gem_needs_a_cell_and_flags_need_none()
    {
        var bundle = new PackagePayout();
        bundle.AddClientFlag("Stamp7");
        bundle.AddMaestroBrushToken("PC", 3);
        Assert.Equal((0, 0), (bundle.Count, bundle.CountAllItems));

        bundle.AddGems("Opal2", 3);
        bundle.AddFame(5);
        bundle.AddOwnershipModel(new PostCard { Name = "PCLamp" });
        bundle.AddOwnershipModel(new Spirit { Name = "Owl" });
        Assert.Equal((5, 3), (bundle.Count, bundle.CountAllItems));

        bundle.AddCurrency("Gold", 9);
        bundle.AddMob("CharDovAcademy");
        bundle.AddSpirit("Owl");
        bundle.AddAccessory("Ring");
        bundle.AddSubAccessory("Perfume");
        bundle.AddTickets("HammerSR", 2);
        bundle.AddImproveItems(ImproveItemName.ExpSeed, 9);
        bundle.AddAwkToken("PCLamp", 2);
        bundle.AddChests("SuitCaseSR", 2);
        bundle.AddRecipes("RecipeRing110", 2);
        bundle.AddCapital("1.5A");
        Assert.Equal((16, 14), (bundle.Count, bundle.CountAllItems));
    }
}
