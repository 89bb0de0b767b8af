using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Economy;

public class PriceTests
{
    private static readonly BattleStatPresetProvider presets = new(new BattleStatPresets
    {
        EquipablePresets = new()
        {
            ["T"] =
            [
                new() { Level = 99 },
                new() { Level = 100, UpgradeTicket = "HammerSSR", UpgradeTicketCount = 2, Gold = 50 },
                new() { Level = 101, UpgradeTicket = "HammerR", MaestroBrush = 3, RarePeculiarDust = 4 },
                new() { Level = 102, Evolution = 1, DragonEvoOrb = 5, DivineEvoOrb = 6, SellGold = 7,
                    SellArcaneLight = 8, SellDivineEvoOrb = 9, SellVariable = 10 },
            ],
        },
    });

    [Fact]
    public void Characters_cost_seeds_fruits_and_tokens()
    {
        var dov = new MonsterInstance { ModelType = "CharDovAcademy", Monster = new Monster { Name = "CharDovAcademy", Rarity = MonsterRarity.SR } };

        AssertBundle(
            """{"ImproveItems":{"ExpSeed":70,"LimBreakFruit":150},"AwkTokens":{"CharDovAcademy":2}}""",
            Tables.CostToImproveCharacter(dov, new() { XpToSpend = 70, LimitBreaksToAdd = 2, AwkToAdd = 2 }));
        AssertBundle("""{"Currency":{"FStones":600}}""",
            Tables.CostToImproveCharacterPotential(new() { TrainingClass = PotentialTrainingClass.S, PotentialToAdd = 3 }));
        AssertBundle("""{"ImproveItems":{"PotentialDrinkB":3}}""",
            Tables.CostToImproveCharacterPotential(new() { TrainingClass = PotentialTrainingClass.B, PotentialToAdd = 3 }));

        dov.LimitBreak = 3;
        AssertBundle("""{"ImproveItems":{"LimBreakFruit":700}}""", Tables.CostToImproveCharacter(dov, new() { LimitBreaksToAdd = 2 }));
        Assert.Equal("Limit break over max",
            Assert.Throws<InvalidOperationException>(() => Tables.CostToImproveCharacter(dov, new() { LimitBreaksToAdd = 7 })).Message);
        Assert.Equal("Character Awakening over max",
            Assert.Throws<InvalidOperationException>(() => Tables.CostToImproveCharacter(dov, new() { AwkToAdd = 5 })).Message);
    }

    [Fact]
    public void Equipment_climbs_with_hammers_brushes_and_recipes_of_its_kind()
    {
        var ring = new AccessoryInstance
        {
            ModelType = "R",
            Accessory = new Accessory { Name = "R", PresetTrack = "T", Type = AccessoryType.Ear, Rarity = AccessoryRarity.SSR }
        };
        var card = new PostCardInstance { ModelType = "PC", PostCard = new PostCard { Name = "PC", PresetTrack = "T", Element = Element.Light } };

        AssertBundle(
            """{"Currency":{"Gold":50},"Tickets":{"HammerEarSSR":2,"HammerR":0},"ImproveItems":{"MaestroBrush":3,"RarePeculiarDust":4,"DragonEvoOrb":5,"DivineEvoOrb":6},"Recipes":{"RecipeEar101":1}}""",
            Tables.CostToImproveAccessory(ring, new() { BattleStatIndexToAdd = 3 }, presets));
        AssertBundle(
            """{"Tickets":{"HammerR":0},"ImproveItems":{"RarePeculiarDust":4},"AwkTokens":{"PC":1},"Recipes":{"RecipeLight101":1},"MaestroBrushTokens":{"PC":3}}""",
            Tables.CostToImprovePostCard(new() { ModelType = "PC", PostCard = card.PostCard, BattleStatTrackIndex = 1 },
                new() { BattleStatTrackIndexToAdd = 1, AwkToAdd = 1 }, presets));

        foreach (var steps in new[] { -1, int.MaxValue })
            Assert.Throws<InvalidOperationException>(() => Tables.CostToImproveAccessory(ring, new() { BattleStatIndexToAdd = steps }, presets));

        Assert.Equal(("RecipeEar", 101), (Tables.GetRecipeType("RecipeEar101"), Tables.GetRecipeLevel("RecipeEar101")));
    }

    [Fact]
    public void Sub_accessories_pay_half_for_peculiarity_and_research_ends_with_its_table()
    {
        var pin = new SubAccessoryInstance
        {
            ModelType = "P",
            SubAccessory = new SubAccessory { Name = "P", PresetTrack = "T", Type = SubAccessoryType.Broc },
            PeculiarityRank = 29,
            HistoryLevel = 38,
            ArcaneLevel = 39,
        };

        // Ranks 29 and 30: dust 36 + 38, gold 41304 + 45434, rare dust 0 + 2.
        AssertBundle(
            """{"Currency":{"Gold":43369},"Tickets":{"ArcaneLight":296000,"EmptyBottle":37000},"ImproveItems":{"BottledHistoryLight":73,"RarePeculiarDust":1,"PeculiarDust":37}}""",
            Tables.CostToImproveSubAccessory(pin, new() { PeculiarityRanksToAdd = 2, HistoryLevelsToAdd = 99, ArcaneLevelsToAdd = 99 }, presets));
    }

    [Fact]
    public void A_refund_gives_back_what_was_paid()
    {
        var improvement = new ImprovePostCardRequest
        {
            HistoryLevelsToAdd = 12, ArcaneLevelsToAdd = 5,
            PeculiarityRanksToAdd = 33, BattleStatTrackIndexToAdd = 3
        };
        var card = new PostCardInstance { ModelType = "PC", PostCard = new PostCard { Name = "PC", PresetTrack = "T" }, Gems = ["Opal2", "", "Opal2"] };
        var paid = Tables.CostToImprovePostCard(card, improvement, presets);
        Assert.True(card.ApplyChange(improvement, 120, presets));

        AssertBundle(CommonUtils.Serialize(paid), Tables.RefundPostCard(card, presets, resetLevel: true));
        Assert.Null(Tables.RefundPostCard(card, presets, resetLevel: false).Recipes);

        var withGems = new PackagePayout();
        Tables.BuildRefundPackage(card, withGems, presets, resetLevel: false);
        Assert.Equal(new Dictionary<string, int> { ["Opal2"] = 2 }, withGems.Gems);
    }

    [Fact]
    public void A_sale_returns_gems_research_recipes_and_the_step_s_value()
    {
        var ring = new AccessoryInstance
        {
            ModelType = "R",
            Accessory = new Accessory { Name = "R", PresetTrack = "T", Type = AccessoryType.Neck },
            BattleStatTrackIndex = 3,
            HistoryLevel = 2,
            PeculiarityRank = 1,
            Gems = ["Jet1"],
        };
        var payout = new PackagePayout();

        Tables.SellAccessory(ring, payout, presets);

        AssertBundle(
            """{"Currency":{"Gold":407},"Gems":{"Jet1":1},"Tickets":{"ArcaneLight":8,"HammerNeckSSR":10},"ImproveItems":{"BottledHistoryLight":2,"DivineEvoOrb":9},"Recipes":{"RecipeNeck101":1}}""",
            payout);

        // Half of the dust and gold for ranks 0 to 10.
        var pin = new SubAccessoryInstance
        {
            ModelType = "P",
            SubAccessory = new SubAccessory { Name = "P", PresetTrack = "T", Type = SubAccessoryType.Broc },
            BattleStatTrackIndex = 3,
            PeculiarityRank = 11,
        };
        payout = new();

        Tables.SellSubAccessory(pin, payout, presets);

        AssertBundle(
            """{"Currency":{"Gold":10927},"Tickets":{"ArcaneLight":8,"HammerBrocSSR":10},"ImproveItems":{"PeculiarDust":3,"DivineEvoOrb":9},"Recipes":{"RecipeBroc101":1}}""",
            payout);
    }

    [Theory]
    [InlineData(3, 2, 0, 0, true, "2x2", 260000 - 2 * 20000)]
    [InlineData(3, 1, 1, 1, false, "2x1 1x1 0x2", 260000 - 20000)]
    [InlineData(3, 1, 1, 2, true, "2x1 1x1 0x2", 260000 - 20000)]
    [InlineData(2, 0, 0, 4, true, "0x4", 80000)]
    [InlineData(2, 0, 9, 0, true, "1x2", 80000)]
    public void Gems_merge_from_large_to_small(int level, int level2, int level1, int fragments, bool possible, string used, long gold)
    {
        var gem = Gem.GenerateGem("Opal", level, GemType.Main);
        var cost = new PackagePayout();
        var free = new Dictionary<string, int> { ["Opal1"] = level1 };
        if (level > 2) free["Opal2"] = level2;

        var merge = Tables.GetGemsForMerge(gem, free, fragments, cost);

        Assert.Equal(possible, merge.Possible);
        Assert.Equal(used, string.Join(' ', merge.Used.Select(entry => $"{entry.Key}x{entry.Value}")));
        Assert.Equal(gold, cost.Currency!["Gold"]);
    }

    /// <summary>Only the highest gems take stones, and those in the gems that go in are paid already.</summary>
    [Fact]
    public void High_gems_cost_stones_less_what_went_into_their_materials()
    {
        var cost = new PackagePayout();

        Tables.GetGemsForMerge(Gem.GenerateGem("Opal", 14, GemType.Main), new Dictionary<string, int> { ["Opal13"] = 2 }, 0, cost);

        Assert.Equal(1100 - 2 * 100, cost.Currency!["FStones"]);
    }

    private static void AssertBundle(string json, PackagePayout bundle)
    {
        var expected = CommonUtils.Deserialize<PackagePayout>(json)!;
        Assert.Equivalent(expected, bundle, strict: true);
    }
}
