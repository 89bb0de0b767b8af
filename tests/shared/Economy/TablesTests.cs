using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Economy;

public class TablesTests
{
    [Fact]
    public void Experience_finds_its_level()
    {
        Assert.Equal([1, 1, 2, 199, 200, 200], new long[] { -5, 99, 100, 3756309, 3756310, long.MaxValue }.Select(xp => Tables.CharLevel(xp)));
        Assert.Equal(7, Tables.CharLevel(0, levelOverride: 7));
        Assert.Equal([1, 2, 220], new long[] { 20, 21, 22127413601709 }.Select(Tables.HeroLevel));
        Assert.Equal([0, 1, 25], new long[] { 9, 10, 999999 }.Select(Tables.AffinityLevel));
        Assert.Equal((1, 20), (Tables.SpiritLevel(259, SpiritRarity.R12), Tables.SpiritLevel(272100, SpiritRarity.R12)));

        Assert.Equal((0, 3756310, 50, 167), (Tables.CharXpAtLevel(1), Tables.CharXpAtLevel(500), Tables.CharXpAtLevel(1.5f), Tables.CharXpAtLevel(2.5f)));
        Assert.Equal("Bad level asked for:0", Assert.Throws<ArgumentException>(() => Tables.CharXpAtLevel(0)).Message);
        Assert.Equal((35, 0), (Tables.CharTillLevel(200), Tables.AffinityTillLevel(230000)));
        Assert.Equal([150, 175, 200, 200], new[] { 5, 6, 7, 8 }.Select(Tables.MaxCharacterLevel));
    }

    [Theory]
    [InlineData(PotentialTrainingClass.C, new[] { 30, 30, 20, 11, 5, 16, 17, 0, 0, 0, 0 })]
    [InlineData(PotentialTrainingClass.B, new[] { 48, 48, 48, 48, 48, 44, 40, 23, 13, 10, 10 })]
    [InlineData(PotentialTrainingClass.A, new[] { 80, 80, 80, 80, 80, 80, 80, 80, 80, 52, 30 })]
    [InlineData(PotentialTrainingClass.S, new[] { 140, 140, 140, 140, 140, 140, 140, 140, 140, 140, 140 })]
    public void Each_class_of_training_has_its_own_curve(PotentialTrainingClass trainingClass, int[] gains)
    {
        long[] potentials = [0, 149, 171, 200, 240, 300, 350, 405, 515, 655, 900];
        Assert.Equal(gains, potentials.Select(potential => Tables.PotentialToGain(potential, 1000, trainingClass)));
    }

    [Fact]
    public void The_arena_pays_by_place_and_more_on_mondays()
    {
        Assert.Equal([1000, 290, 270, 170, 70, 60], new[] { 1, 20, 21, 100, 450, 501 }.Select(place => Tables.ClusterArenaReward(place, DayOfWeek.Tuesday)));
        Assert.Equal([6000, 421, 360], new[] { 1, 450, 9999 }.Select(place => Tables.ClusterArenaReward(place, DayOfWeek.Monday)));

        Assert.Equal([0, 1, 1, 2, 6], new[] { 0, 1, 549, 550, 1700 }.Select(Tables.ClusterArenaTier));
        Assert.Equal([-3f, 0f, 0.5f, 1f], new[] { -3, 1200, 1350, 1700 }.Select(Tables.ProgressToNextClusterTier));
    }

    [Fact]
    public void Refills_and_perks_follow_what_was_bought_before()
    {
        Assert.Equal((300, 3, 27), (Tables.FastForwardStonesCost(5, 25), Tables.AllowedFastForwardStoneUsages(0), Tables.AllowedFastForwardStoneUsages(12)));
        Assert.Equal((120, 300), (Tables.ArenaRefillStonesCost(3, 1), Tables.ArenaRefillStonesCost(3, 50)));
        Assert.Equal([0, 100, 150, 210], new[] { 2, 99, 100, 220 }.Select(Tables.MaxFriends));
        Assert.Equal([2, 1, 1, 3], new[] { ("12", 7), ("12", 8), ("12", -1), ("X-Hero-1", -1) }.Select(war => Tables.MaxWarAttacks(war.Item1, war.Item2)));
        Assert.Equal(
            [PotentialTrainingClass.B, PotentialTrainingClass.A, PotentialTrainingClass.A, PotentialTrainingClass.S, PotentialTrainingClass.C],
            new[] { (0, 99), (2, 100), (3, 1), (7, 1), (13, 1) }
                .Select(player => Tables.VIPPerks_PotentialTrainingAvailability(player.Item1, player.Item2).Highest));
    }

    /// <summary>A digit lost in a long table would go unnoticed otherwise.</summary>
    [Fact]
    public void Tables_rise_and_have_their_full_length()
    {
        long[][] rising = [Tables.XPForHeroLevel, Tables.XPForCharLevel, Tables.XPForGuildLevel, Tables.AffinityForLevel, .. Tables.XPForSpiritLevel];
        Assert.All(rising, table => Assert.All(table.Zip(table.Skip(1)), step => Assert.True(step.First < step.Second, $"{step}")));
        Assert.Equal((220, 200, 300, 300, 300), (Tables.MAX_RANK, Tables.XPForCharLevel.Length, Tables.PeculiarDustForLevel.Length,
            Tables.RarePeculiarDustForLevel.Length, Tables.PeculiarityGoldForLevel.Length));
        Assert.Equal([1f, 1.03f, 1.0602f, 1.0906f, 17.212f], new[] { 0, 1, 2, 3, 280 }.Select(StatScalarTable.PeculiarityRankScalarForRank));
    }
}
