using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Kit;

/// <summary>How a payout is shown as rows.</summary>
public sealed class PayoutTests
{
    private static readonly IModelMultiContainerProvider catalogue = new ContentFolder(Path.Combine(Engine.ContentFolder.Find(), "data", "Prd6"));

    [Theory]
    [InlineData(false, false, "Mobs:A1 Mobs:A1 Mobs:A1 Mobs:B1")]
    [InlineData(true, false, "Mobs:A3 Mobs:B1")]
    [InlineData(false, true, "Mobs:A1 AwkTokens:A1 AwkTokens:A1 Mobs:B1")]
    [InlineData(true, true, "Mobs:A1 AwkTokens:A1 AwkTokens:A1 Mobs:B1")]
    public void Further_copies_of_a_character_are_counted_or_become_tokens(bool groups, bool becomeTokens, string expected)
    {
        var payout = new PackagePayout { Mobs = ["CharAshAcademy", "CharAshAcademy", "CharAshAcademy", "CharWesAcademy"] };
        var rows = PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue, groupMobs: groups, dupeMobsToAwkToken: becomeTokens);
        Assert.Equal(expected, Describe(rows).Replace("CharAshAcademy", "A").Replace("CharWesAcademy", "B"));
    }

    [Theory]
    [InlineData(true, false, false, "PostCards:P2")]
    [InlineData(false, true, false, "PostCards:P1 PostCards:P1")]
    [InlineData(true, true, true, "PostCards:P1 AwkTokens:P1")]
    public void Postcards_are_grouped_as_characters_are(bool groupMobs, bool groupPostCards, bool becomeTokens, string expected)
    {
        var payout = new PackagePayout { PostCards = ["PCWesLastLamp", "PCWesLastLamp"] };
        var rows = PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue, null, groupMobs, groupPostCards, dupePCToAwkToken: becomeTokens);
        Assert.Equal(expected, Describe(rows).Replace("PCWesLastLamp", "P"));
    }

    [Fact]
    public void Equal_pieces_share_a_row_and_brushes_of_two_postcards_do_not()
    {
        var payout = new PackagePayout
        {
            Accessories = ["DivineRing", "GoldRing", "DivineRing"],
            Spirits = ["SpiritCandleR5", "SpiritCandleR5"],
            MaestroBrushTokens = new() { ["PCWesLastLamp"] = 4, ["PCDukSmallDragon"] = 1 },
        };
        var rows = PackageItemDataContentProvider.CountPieces(PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue));
        Assert.Equal(
            "Accessories:DivineRing2 Accessories:GoldRing1 Spirits:SpiritCandleR52 MaestroBrushTokens:MaestroBrushToken4 MaestroBrushTokens:MaestroBrushToken1",
            Describe(rows));
    }

    [Fact]
    public void Kinds_come_in_one_order_whatever_the_payout_was_written_in()
    {
        var payout = new PackagePayout
        {
            Chests = new() { ["SelectPostCardChestA"] = 1 },
            Recipes = new() { ["RecipeRing75"] = 2 },
            Gems = new() { ["GemEmber3"] = 2, ["GemOfNobody"] = 0 },
            MaestroBrushTokens = new() { ["PCWesLastLamp"] = 4 },
            AwkTokens = new() { ["CharAshAcademy"] = 3 },
            Tickets = new() { ["HammerSR"] = 1 },
            Fame = 5,
            Capital = ["12.5K"],
            Currency = new() { ["Gold"] = 5_000_000_000 },
            ImproveItems = new() { [ImproveItemName.ExpSeed] = 4 },
            Spirits = ["SpiritCandleR5"],
            SubAccessories = ["GoldBroc"],
            Accessories = ["DivineRing"],
            PostCards = ["PCWesLastLamp"],
            Mobs = ["CharAshAcademy"],
        };
        var rows = PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue);
        Assert.Equal(
            "Mobs:CharAshAcademy1 PostCards:PCWesLastLamp1 Accessories:DivineRing1 SubAccessories:GoldBroc1 Spirits:SpiritCandleR51 "
            + "ImproveItems:ExpSeed4 Currencies:Gold5000000000 Capital:Capital0 :Likes5 Tickets:HammerSR1 AwkTokens:CharAshAcademy3 "
            + "MaestroBrushTokens:MaestroBrushToken4 Gems:GemEmber32 Gems:GemOfNobody0 Recipes:RecipeRing752 Chests:SelectPostCardChestA1",
            Describe(rows));

        var gem = rows.First(x => x.CollectionName == "Gems");
        Assert.Equal(("GemEmber", "FSGemEmber", 3), (gem.Icon, gem.FullSizeImage, gem.Level));
        var recipe = rows.First(x => x.CollectionName == "Recipes");
        Assert.Equal(("RecipeRing", 75), (recipe.Icon, recipe.Level));
        Assert.Equal("12.5K", rows.First(x => x.CollectionName == "Capital").QuantityString);
    }

    [Fact]
    public void Names_that_the_catalogue_does_not_know_are_shown_without_their_details()
    {
        var payout = new PackagePayout
        {
            Mobs = ["CharNobody", "CharNobody"],
            PostCards = ["PCNone"],
            Accessories = ["NoRing"],
            SubAccessories = ["NoBroc"],
            Spirits = ["NoSpirit"],
            AwkTokens = new() { ["CharNobody"] = 1 },
            MaestroBrushTokens = new() { ["PCNone"] = 2 },
        };
        var rows = PackageItemDataContentProvider.ProcessPackagePayout(payout, catalogue, groupMobs: true);
        Assert.Equal(
            "Mobs:CharNobody2 PostCards:PCNone1 Accessories:NoRing1 SubAccessories:NoBroc1 Spirits:NoSpirit1 AwkTokens:CharNobody1 MaestroBrushTokens:PCNone2",
            Describe(rows));
        Assert.Empty(PackageItemDataContentProvider.ProcessPackagePayout(null, catalogue));
    }

    [Fact]
    public void A_row_tells_its_texts_and_pictures_by_its_name()
    {
        var row = new PackageItemData();
        Assert.Equal((null, null, null, "FS"), (row.NameKey, row.DescriptionKey, row.MicroIcon, row.FullSizeImage));
        row.ItemName = "PStones";
        Assert.Equal(("PStonesName", "PStonesDescription", "MicroPStones", "FSPStones", true),
            (row.NameKey, row.DescriptionKey, row.MicroIcon, row.FullSizeImage, row.IsPaid));
        Assert.Null(PackageItemDataUtility.ItemDataFromModel(new Buff()));
        Assert.IsType<PackageItemData>(PackageItemDataUtility.ItemDataFromModel(catalogue.Get<Gem>("GemEmber3")));
    }

    [Theory]
    [InlineData(2, false, 0, "11100")]
    [InlineData(2, true, 0.6f, "11111")]
    [InlineData(0, true, 0, "11111")]
    [InlineData(4, true, 1, "11111")]
    public void Awakening_opens_the_bonuses_of_a_season_one_after_another(long quantity, bool owned, float percent, string open)
    {
        var contribution = new StoryEventStatContribution(BattleStats.Atk, [1, 2, 3, 4, 5], isBonusFixed: false);
        var row = new BonusItemData(catalogue.Get<Monster>("CharAshAcademy")!, contribution, quantity, owned, "Mobs");
        Assert.Equal(open, string.Concat(row.BonusUnlockedStatus!.Select(x => x ? 1 : 0)));
        Assert.Equal(percent, row.AwakenedPercent);
    }

    private static string Describe(IEnumerable<PackageItemData> rows) => string.Join(' ', rows.Select(x => $"{x.CollectionName}:{x.ItemName}{x.Quantity}"));
}
