using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class WrapperTests : IDisposable
{
    private const int Rank = 30;

    private readonly PlayerRig rig = new();

    public void Dispose() => rig.Dispose();

    private static MonsterInstanceDetails Character(string name, int level = 1, Action<MonsterInstance>? change = null)
    {
        var instance = new MonsterInstance { ModelType = name, Xp = Tables.CharXpAtLevel(level) };
        change?.Invoke(instance);
        return new(Rank, instance, PlayerRig.Content);
    }

    [Theory]
    [InlineData(1, 0, 25, false, false)]
    [InlineData(25, 0, 25, true, false)]
    [InlineData(50, 1, 50, true, false)]
    [InlineData(175, 6, 175, true, true)]
    public void Levels_end_where_the_limit_was_not_broken(int level, int limitBreak, int highest, bool atLimit, bool atEnd)
    {
        // Of the middle rarity, which ends after six limit breaks.
        var wes = Character("CharWesAcademy", level, x => x.LimitBreak = limitBreak);
        Assert.Equal((level, highest, atLimit, atEnd), (wes.Level, wes.CurrentMaxLevel, wes.AtLimitBreak, wes.IsAtMaxLevel));
        Assert.InRange(wes.XpProgress, 0, 1);
        var told = new List<string?>();
        wes.PropertyChanged += (_, e) => told.Add(e.PropertyName);
        wes.LimitBreak = 99;
        wes.LimitBreak = 6;
        Assert.Equal((6, "LimitBreak"), (wes.LimitBreak, Assert.Single(told)));
    }

    [Fact]
    public void Power_is_kept_until_something_changes_and_matches_the_sum_of_the_stats()
    {
        var wes = Character("CharWesAcademy", 20);
        // By hand: 106 x 0.04 x 20 + 106 = 190.8 for each nature. All six derived stats are based on that, x 1.1 for the level.
        Assert.Equal((191, 210), (wes.StrengthFinal, wes.HPFinal));
        Assert.Equal(6 * 210, wes.Power);

        wes.Instance.Xp = 0;
        Assert.Equal(6 * 210, wes.Power);
        wes.Awakening = 1;
        // Level 1: 110.24 x (0.1 + 1.005).
        Assert.Equal(6 * 122, wes.Power);
        wes.OverridePower = 7;
        wes.InvalidateStatPowerCache();
        Assert.Equal(7, wes.Power);
    }

    [Fact]
    public void The_very_first_figure_read_is_right()
    {
        Assert.Equal(BattleStats.PDef, new SubAccessoryInstanceDetails(Rank, null, new() { ModelType = "DragonPerf" }, PlayerRig.Content).PrimaryStat);
        Assert.Equal(0, Character("CharWesAcademy").PotentialPercent);
        Assert.Equal(0, Character("CharWesAcademy").AwakeningScalar);
    }

    [Fact]
    public void Percentages_are_the_round_figures_that_a_player_can_reckon()
    {
        var card = new PostCardInstanceDetails(Rank, new() { ModelType = "PCAshmere", Awakening = 4 }, PlayerRig.Content);
        Assert.Equal((0.02f, 10), (card.LinkBoost, card.LinkBonusScalarPercentFloor));
        Assert.Equal(30, Character("CharWesAcademy", 1, static x => x.Awakening = 3).AwakeningScalarPercent);
        Assert.Equal(15,
            new MainAccessoryInstanceDetails(Rank, null, new() { ModelType = "DragonRing", ArcaneLevel = 10 }, PlayerRig.Content).ArcaneLevelBonusPercent);
    }

    [Fact]
    public void The_best_characters_come_first()
    {
        var names = PlayerRig.Content.GetAll<Monster>().Where(x => x.Visible).Take(12).Select(x => x.Name).ToArray();
        var all = names.Select((x, i) => Character(x, i % 3 * 10 + 1)).ToList();
        all.Sort(MonsterInstanceDetails.CreateDefaultSorter());
        foreach (var (x, y) in all.Zip(all.Skip(1)))
            Assert.True((x.Rarity, x.Power).CompareTo((y.Rarity, y.Power)) >= 0, $"{x.Name} before {y.Name}");

        var sorter = MonsterInstanceDetails.CreateDefaultSorter();
        sorter.InsertComparer(0, new SortMonsterToFront(all[5].Name));
        var chosen = all[5];
        all.Sort(sorter);
        Assert.Equal(chosen, all[0]);

        var filter = new MonsterInstanceDetailsCollectionSortFilter
        {
            RarityFilter = new(MonsterRarityFlags.SR),
            ElementFilter = new(ElementFlags.Light | ElementFlags.Fire)
        };
        var kept = all.Where(x => x.Rarity == MonsterRarity.SR && x.Element is Element.Light or Element.Fire && x.Rarity == MonsterRarity.SR).ToArray();
        filter.FilterList(all);
        Assert.NotEmpty(kept);
        Assert.Equal(kept, all);
        Assert.True(new CharacterNameFilter("wes").IsIncluded("Wes"));
    }

    [Fact]
    public void Skills_tell_whom_they_reach_and_what_they_do()
    {
        var wes = Character("CharWesAcademy");
        Assert.Equal(3, wes.ActiveSkills.Length);
        Assert.All(wes.ActiveSkills, x => Assert.True(x.HasSkill));
        var strike = wes.ActiveSkills[0];
        Assert.Equal(("LanternSwingName", "LanternSwingDescription"), (strike.Name, strike.Description));
        Assert.Equal(PlayerRig.Content.Get<Ability>("LanternSwing")!.DamageType, strike.DamageType);

        foreach (var character in PlayerRig.Content.GetAll<Monster>().Where(x => x.ActiveSkills is not null))
        {
            var details = Character(character.Name);
            Assert.All(details.ActiveSkills, x => Assert.StartsWith("Icon_battleTargetAmount", x.TargetIcon));
            // Habits hit nobody: they have a picture of their own, or the sign for no damage.
            Assert.All(details.PassiveSkills, x => Assert.Equal((false, false, true), (x.IsPhysical, x.ShowsTargets, x.HasOwnSign != x.IsHarmless)));
            Assert.Equal(details.IsPhysical && details.IsMagical ? "MixedDamaged" : details.ActiveSkills[0].DamageTypeKey, details.DamageTypeKey);
        }
    }

    [Fact]
    public void A_linked_postcard_gives_its_character_more()
    {
        var card = new PostCardInstance { ModelType = "PCWesLastLamp", Awakening = 2 };
        var (worn, other) = (new PostCardInstanceDetails(Rank, Character("CharWesAcademy"), card, PlayerRig.Content),
            new PostCardInstanceDetails(Rank, Character("CharMaxAcademy"), card, PlayerRig.Content));
        var preset = worn.EquipablePreset;
        Assert.Equal(300 * preset.LinkBoost, worn.CurrentLinkBonusScalarPercent, 3);
        Assert.Equal((0, worn.LinkBonusScalarPercent), (other.CurrentLinkBonusScalarPercent, other.LinkBonusScalarPercent));
        Assert.Equal((long)(4 * preset.BaseStat), other.Power);
        Assert.Equal((long)(4 * (preset.BaseStat + preset.LinkBaseStat * Rank * 1.21f)), worn.Power);
        Assert.True(worn.CanEquip);
        Assert.Equal("PCWesLastLamp", Character("CharWesAcademy").PostCardLinkTarget!.ModelType);

        PostCardInstanceDetails[] cards =
            [.. new[] { "PCMaxWetMap", "PCAshmere", "PCWesLastLamp" }.Select(x => PostCardInstanceDetails.Get(x, PlayerRig.Content, Rank)!)];
        Array.Sort(cards, new SortPostCardDetailsByLinkTarget("CharWesAcademy"));
        Assert.Equal("PCWesLastLamp", cards[0].ModelType);
    }

    [Fact]
    public void A_preview_leaves_the_real_piece_alone()
    {
        var ring = new AccessoryInstance { ModelType = "DragonRing", ID = "a", ArcaneLevel = 39, Gems = ["GemEmber15", ""] };
        var details = new MainAccessoryInstanceDetails(Rank, null, ring, PlayerRig.Content);
        Assert.Equal((1, false), (details.GemsCount, details.CanTransferGemsInto));
        Assert.Equal([false, false, false], details.CanLevelUpGem);
        var (before, preview) = (details.PrimaryStatFinal, details.Copy());
        preview.ArcaneLevel = 45;
        preview.Track = 1;
        preview.Track = 99;
        preview = preview.Refresh();
        Assert.Equal((40, 1, 5), (preview.ArcaneLevel, preview.Track, preview.Level));
        Assert.True(preview.PrimaryStatFinal > before);
        Assert.Equal((39, 0, before), (ring.ArcaneLevel, ring.BattleStatTrackIndex, details.PrimaryStatFinal));

        var bare = details.UntrainedCopy();
        Assert.True(details.CanTransferFromThisTo(bare));
        Assert.False(bare.CanTransferFromThisTo(details));
        Assert.Equal(["GemEmber15", ""], ring.Gems!);
    }

    [Fact]
    public void A_worn_piece_knows_its_place()
    {
        var wearer = Character("CharWesAcademy", 1, static x =>
        {
            x.MainAccessory = new() { ModelType = "DragonRing", ID = "r" };
            x.SubAccessories = [new() { ModelType = "SteelPerf", ID = "p" }, new() { ModelType = "DragonBroc", ID = "b", Gems = ["GemEmber1"] }];
        });
        var brooch = wearer.SubAccessoryBrocheDetails!;
        Assert.Same(brooch, wearer.SubAccessoryBrocheDetails);
        // The brooch that would be taken off does not count.
        Assert.Equal((2, 1), (brooch.SetCount(PlayerRig.Content), wearer.SetCountPreview(wearer.SubAccessories![0]!, SubAccessoryType.Perf)));
        var request = brooch.GetAdjustGemsRequest(0, 2);
        Assert.Equal(("CharWesAcademy", false, 1, "GemEmber1", 2), (request.Mob, request.Accessory, request.SubAccessory, request.Gem, request.LevelsToAdd));

        var changed = brooch.Copy();
        changed.HistoryLevel = 3;
        changed.UpdateMonsterInstanceFromDetails();
        Assert.Equal((3, 0), (changed.Mi!.SubAccessories![1]!.HistoryLevel, wearer.SubAccessories[1]!.HistoryLevel));

        // The character of a preview wears the piece of the preview.
        wearer.Instance.PostCard = new() { ModelType = "PCWesLastLamp" };
        var next = new PostCardInstanceDetails(Rank, wearer, wearer.Instance.PostCard, PlayerRig.Content).Copy();
        next.Awakening = 2;
        Assert.Equal((2, 0), (next.Mi!.PostCard!.Awakening, wearer.Instance.PostCard.Awakening));

        rig.Give(new SubAccessoryInstance { ModelType = "DragonBroc", ID = "b2" });
        Assert.False(brooch.HasNotificationBubble_Swap(rig.Inventory));
        rig.Give(new SubAccessoryInstance { ModelType = "DragonPerf", ID = "p2", BattleStatTrackIndex = 3 });
        Assert.True(brooch.HasNotificationBubble_Swap(rig.Inventory));
    }

    [Fact]
    public void Training_is_offered_only_while_it_can_be_paid_and_no_price_stays_open()
    {
        var ring = new MainAccessoryInstanceDetails(Rank, null, new() { ModelType = "DragonRing", ID = "a" }, PlayerRig.Content);
        Assert.False(ring.CanLevelUp(rig.Inventory));
        using (var costs = ring.CreateTrackCosts(rig.Inventory))
        {
            Assert.True(costs.Gold.Cost > 100);
            Assert.False(costs.Spend());
            rig.Tell(new()
            {
                Currency = new() { Currencies = new() { ["Gold"] = costs.Gold.Cost } },
                Tickets = costs.UpgradeTicket.Show ? new() { [costs.UpgradeTicket.Name] = (int)costs.UpgradeTicket.Cost } : null,
            });
        }
        Assert.True(ring.CanLevelUp(rig.Inventory));
        Assert.True(ring.HasNotificationBubble_Training(rig.Inventory));
        using (var costs = ring.CreateTrackCosts(rig.Inventory))
        {
            Assert.True(costs.Spend());
            Assert.False(costs.Spend());
            Assert.False(ring.CanLevelUp(rig.Inventory));
        }
        Assert.True(ring.CanLevelUp(rig.Inventory));
        Assert.Empty(rig.Inventory.Transactions);
    }

    [Fact]
    public void A_postcard_takes_its_own_brushes_first()
    {
        rig.Tell(new()
        {
            Currency = new() { Currencies = new() { ["Gold"] = 5000 } },
            MaestroBrushTokens = new() { ["PCAshmere"] = 1 },
            ImproveItems = new() { ["MaestroBrush"] = 2 },
        });
        var card = new PostCardInstance { ModelType = "PCAshmere", BattleStatTrackIndex = 3 };
        using var costs = new PostCardInstanceDetails(Rank, card, PlayerRig.Content).CreateTrackCosts(rig.Inventory);
        Assert.Equal((2, 3, 2500), (costs.MaestroBrush.Cost, costs.MaestroBrush.Held, costs.Gold.Cost));
        Assert.True(costs.Spend());
        Assert.Equal((0, 1), (rig.Inventory.GetAmount("MaestroBrushTokens", "PCAshmere"), rig.Inventory.GetAmount("ImproveItems", "MaestroBrush")));
        Assert.False(costs.CanSpend());

        // The next price is another object, so that a screen notices the change, and contains what is left to pay.
        card.BattleStatTrackIndex = 0;
        var next = costs.UpdateAndCopy();
        Assert.NotSame(costs, next);
        Assert.Equal((1, 1), (next.MaestroBrush.Cost, next.MaestroBrush.Held));
        Assert.Throws<ArgumentException>(() => costs.UpdateCosts(new AccessoryInstance { ModelType = "DragonRing" }));
    }

    [Fact]
    public void A_price_tells_what_it_asks_for()
    {
        var gold = CurrencyCost.Gold(1500, rig.Inventory);
        Assert.Equal((100, false, "GoldName", "MicroGold"), (gold.Held, gold.CanConsume, gold.NameKey, gold.MicroIconAddress));
        Assert.Equal(("Currencies", "Gold", 100), (gold.PackageItem.CollectionName, gold.PackageItem.ItemName, gold.PackageItem.Quantity));
        var stones = CurrencyCost.FStones(10, rig.Inventory);
        Assert.Equal((50, "TotalStonesName", "TotalStones"), (stones.Held, stones.NameKey, stones.IconAddress));
        var hammer = CurrencyCost.Tickets(new Dictionary<string, int> { ["HammerNeckSSR"] = 1 }, rig.Inventory, "HammerNeckSSR");
        Assert.Equal(("HammerSSR", false), (hammer.IconAddress, hammer.CanConsume));
    }

    [Fact]
    public void No_character_carries_two_spirits_of_one_stat()
    {
        var content = PlayerRig.Content;
        var holder = new MonsterInstance { ModelType = "CharWesAcademy", Spirit = [Spirit("SpiritKettleR3"), Spirit("SpiritCandleR1"), null] };
        var (health, defence) = (new SpiritInstanceDetails(holder, Spirit("SpiritKettleR1"), content.BattleStatsProvider),
            new SpiritInstanceDetails(holder, Spirit("SpiritHatstandR1"), content.BattleStatsProvider));
        Assert.Equal((false, true, false, true), (health.CanEquip, health.CanSwap(0), health.CanSwap(1), defence.CanEquip));
        Assert.Equal((1, 30), (health.Level, health.XpToMerge));
        health.Xp = Tables.GetXPForSpiritLevel(20, health.Rarity);
        Assert.True(health.IsAtMaxLevel);
        Assert.Equal((Tables.GetXPForSpiritLevel(19, health.Rarity), 0), (health.CurrentMinXp, health.XpNext));

        static SpiritInstance Spirit(string name) => new() { ModelType = name, ID = name, Spirit = PlayerRig.Content.Get<Spirit>(name) };
    }
}
