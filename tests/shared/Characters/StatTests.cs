using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Characters;

public class StatTests
{
    private readonly Equipped equipped = new();

    private MonsterInstance Character => equipped.Character;

    /// <summary>The numbers come from a second computation, outside this code, with every step rounded to 32 bits.</summary>
    [Fact]
    public void Everything_a_character_has_and_wears_adds_up_to_the_unit()
    {
        var buffs = new RelationshipBuffs(
            new() { [BattleStats.HP] = 1000, [BattleStats.Vitality] = 15 },
            new() { [BattleStats.MDef] = 0.1f, [BattleStats.Intelligence] = 0.05f },
            new() { [BattleStats.Atk] = 3, [BattleStats.Strength] = 1 });

        var stats = Character.CalculateBattleStats(Equipped.PlayerRank, equipped.Provider, buffs, 4, 0.125f, 1f);

        Assert.Equal(45576, Character.CurrentMaxPotential(Equipped.PlayerRank));
        Assert.Equal(
            new Dictionary<BattleStats, long>
            {
                [BattleStats.Vitality] = 8083,
                [BattleStats.WillPower] = 8217,
                [BattleStats.Strength] = 8565,
                [BattleStats.Intelligence] = 8325,
                [BattleStats.HP] = 57903,
                [BattleStats.Atk] = 55821,
                [BattleStats.PAtk] = 38631,
                [BattleStats.PDef] = 32345,
                [BattleStats.MAtk] = 35703,
                [BattleStats.MDef] = 32286,
            },
            stats);
        Assert.Equal(252689, MonsterInstance.Power(stats));
        Assert.Equal(252689, Character.Power(Equipped.PlayerRank, equipped.Provider, buffs, 4, 0.125f));
    }

    /// <summary>Level 50 triples what a character has by nature, the limit break adds 18, and both raise the rest by 41 %.</summary>
    [Fact]
    public void A_character_without_anything_has_its_nature_and_its_training()
    {
        var monster = new Monster { Name = "CharDovAcademy", Rarity = MonsterRarity.SR, Strength = 100, Vitality = 200, WillPower = 300, Intelligence = 400 };
        var bare = new MonsterInstance { ModelType = monster.Name, Monster = monster, Xp = Tables.CharXpAtLevel(50), LimitBreak = 1 };

        var stats = bare.CalculateBattleStats(1, equipped.Provider, null, 0, 0f, 1f);

        Assert.Equal([318, 618, 918, 1218, 1083, 1083, 449, 872, 1718, 1295], Enum.GetValues<BattleStats>().Select(stat => stats[stat]));
    }

    /// <summary>Lists sort hundreds of characters by power.</summary>
    [Fact]
    public void Stats_are_computed_without_allocating()
    {
        var (provider, stats) = (equipped.Provider, new Dictionary<BattleStats, long>());
        Compute();

        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) Compute();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Compute() => Character.CalculateBattleStatsNonAlloc(Equipped.PlayerRank, provider, null, 0, 0f, 1f, stats);
    }

    [Fact]
    public void Wars_never_take_a_character_s_last_strength()
    {
        var stats = Character.CalculateBattleStats(Equipped.PlayerRank, equipped.Provider, null, 200, 0f, 1f);

        Assert.All(stats, stat => Assert.True(stat.Value >= 1, $"{stat.Key} is {stat.Value}"));
        Assert.InRange(MonsterInstance.Power(stats), 6, 12);
        Assert.Equal((5f, 99.999f), (ReplayDesc.DebuffPercentage(4), ReplayDesc.DebuffPercentage(100)));
    }

    [Fact]
    public void Potential_beyond_the_rank_s_maximum_gives_no_more()
    {
        Character.Potential = Character.CurrentMaxPotential(Equipped.PlayerRank);
        var full = Character.Power(Equipped.PlayerRank, equipped.Provider, null, 0, 0f);

        Character.Potential *= 2;
        Assert.Equal(full, Character.Power(Equipped.PlayerRank, equipped.Provider, null, 0, 0f));
    }

    [Fact]
    public void Only_the_linked_character_draws_on_a_postcard_s_link()
    {
        var card = Character.PostCard!;
        var stranger = new MonsterInstance { Monster = new Monster { Name = "CharDovAcademy" } };

        Assert.Equal(210.5f + 1.25f * 100 * 1.1f, card.CalculateBaseStat(equipped.Provider, Character, BattleStats.Vitality, 100), 0.01f);
        Assert.Equal(210.5f, card.CalculateBaseStat(equipped.Provider, stranger, BattleStats.Vitality, 100));
        Assert.Equal(0f, card.CalculateDerivedStatScalar(equipped.Provider, stranger, BattleStats.MDef));
    }

    [Fact]
    public void A_fully_trained_character_stands_at_every_limit()
    {
        var maxed = MonsterInstance.GetMaxedMonsterInstance(new Monster { Name = "CharDovAcademy", Rarity = MonsterRarity.R, Strength = 10 });

        Assert.Equal((5, 150, 4), (maxed.LimitBreak, Tables.CharLevel(maxed.Xp), maxed.Awakening));
        Assert.Equal(maxed.CurrentMaxPotential(Tables.MAX_RANK), maxed.Potential);
        Assert.False(maxed.HoldsThings);
        Assert.Throws<InvalidOperationException>(() => maxed.ApplyChange(new ImproveCharacterRequest { XpToSpend = 1 }));
    }

    [Fact]
    public void Clones_share_only_what_they_should()
    {
        var copy = Character.Copy();
        var clone = Character.DeepClone();
        Assert.True(Character.ContentsAreEqual(copy) && Character.ContentsAreEqual(clone));

        copy.Spirit![0] = new SpiritInstance { ModelType = "Fox" };
        copy.SubAccessories![0] = null;
        Assert.Null(Character.Spirit![0]);
        Assert.NotNull(Character.SubAccessories![0]);
        Assert.Same(Character.PostCard, copy.PostCard);

        clone.PostCard!.Gems!.Add("Jet1");
        clone.Spirit![1]!.Xp++;
        clone.SubAccessories![0]!.HistoryLevel++;
        Assert.Equal((2, 700, 4), (Character.PostCard!.Gems!.Count, Character.Spirit[1]!.Xp, Character.SubAccessories[0]!.HistoryLevel));
        Assert.False(Character.ContentsAreEqual(clone));

        // Research tells two sub-accessories apart, but not two accessories.
        clone = Character.DeepClone();
        clone.MainAccessory!.HistoryLevel++;
        Assert.True(Character.ContentsAreEqual(clone));
        clone.SubAccessories![0]!.HistoryLevel++;
        Assert.False(Character.ContentsAreEqual(clone));
    }

    [Fact]
    public void Content_records_stay_off_the_wire_and_are_found_again()
    {
        var json = CommonUtils.Serialize(Character);
        Assert.DoesNotContain("PresetTrack", json);
        Assert.DoesNotContain("BattleStat\"", json);

        var received = CommonUtils.Deserialize<MonsterInstance>(json)!;
        Assert.True(Character.ContentsAreEqual(received));
        Assert.True(received.NeedsCacheEquippedSingletons());

        received.CacheEquippedSingletonsIfNeeded(
            Catalogue(Character.PostCard!.PostCard!),
            Catalogue(Character.MainAccessory!.Accessory!),
            Catalogue(Character.SubAccessories![0]!.SubAccessory!, Character.SubAccessories[1]!.SubAccessory!),
            Catalogue(Character.Spirit![1]!.Spirit!));
        received.CacheSingleton(Catalogue(Character.Monster!));

        Assert.False(received.NeedsCacheEquippedSingletons());
        Assert.Equal(
            Character.Power(Equipped.PlayerRank, equipped.Provider, null, 0, 0f),
            received.Power(Equipped.PlayerRank, equipped.Provider, null, 0, 0f));
    }

    [Fact]
    public void A_reset_takes_research_and_gems_and_the_level_only_when_asked()
    {
        var card = Character.PostCard!;
        card.ResetHeldItems(resetLevel: false);
        Assert.Equal((0, 0, 0, null, 1), (card.HistoryLevel, card.ArcaneLevel, card.PeculiarityRank, card.Gems, card.BattleStatTrackIndex));

        card.ResetHeldItems(resetLevel: true);
        Assert.Equal(0, card.BattleStatTrackIndex);
    }

    private static ModelContainerProvider<T> Catalogue<T>(params T[] records)
        where T : Model =>
        new(records.ToDictionary(record => record.Name));
}
