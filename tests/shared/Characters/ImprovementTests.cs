/*
 * Checks the limits on improving characters and equipment, and that a refused request leaves no
 * trace. Characters refuse by throwing an exception, while equipment returns false. In both cases
 * the state is compared afterwards, because a request can combine several improvements of which
 * only one is impossible.
 */
using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests.Characters;

public class ImprovementTests
{
    /// <summary>
    /// Shared by the tests, which change only the character instances that refer to it.
    /// </summary>
    private static readonly Monster dov = new() { Name = "CharDovAcademy", Rarity = MonsterRarity.SR, Strength = 100, Vitality = 100 };

    /// <summary>
    /// Without limit breaks 12060 xp is the most: 8650 + 3410 just fits, one more doesn't. A spend
    /// of long.MaxValue must not overflow and slip below the limit. The third row shows that xp
    /// from the same request doesn't count towards a limit break. Awakening starts at 1, so 4 more
    /// would exceed the 4 that the next test reaches from 0.
    /// </summary>
    [Theory]
    [InlineData(8650, 12060 - 8650 + 1, 0, 0, "Tried to go over max level for limit breaks")]
    [InlineData(8650, long.MaxValue, 0, 0, "Tried to go over max level for limit breaks")]
    [InlineData(8650, 12060 - 8650, 1, 0, "Tried to limit break without max xp for the threshold")]
    [InlineData(12060, 0, 7, 0, "Tried to go over max limit breaks for rarity")]
    [InlineData(12060, 0, 0, 4, "Tried to go over max awk")]
    [InlineData(12060, -1, 0, 0, "An improvement can't take progress away")]
    [InlineData(12060, 0, -1, 0, "An improvement can't take progress away")]
    public void A_character_s_limits_hold_and_a_refusal_changes_nothing(long xp, long spend, int limitBreaks, int awakenings, string error)
    {
        var character = new MonsterInstance { ModelType = dov.Name, Monster = dov, Xp = xp, Awakening = 1 };
        var before = character.Copy();

        var refusal = Assert.Throws<InvalidOperationException>(
            () => character.ApplyChange(new ImproveCharacterRequest { XpToSpend = spend, LimitBreaksToAdd = limitBreaks, AwkToAdd = awakenings }));

        Assert.Equal(error, refusal.Message);
        Assert.True(before.ContentsAreEqual(character));
    }

    [Fact]
    public void Levels_then_a_limit_break_then_more_levels()
    {
        var character = new MonsterInstance { ModelType = dov.Name, Monster = dov };

        // Three requests are needed, as the limit break demands full xp beforehand, and only the
        // break makes room for the last 980.
        character.ApplyChange(new ImproveCharacterRequest { XpToSpend = 12060, AwkToAdd = 4 });
        character.ApplyChange(new ImproveCharacterRequest { LimitBreaksToAdd = 1 });
        character.ApplyChange(new ImproveCharacterRequest { XpToSpend = 980 });

        Assert.Equal((26, 1, 4), (Tables.CharLevel(character.Xp), character.LimitBreak, character.Awakening));
    }

    [Fact]
    public void Training_gives_less_as_the_potential_fills()
    {
        // At rank 60 the most is 200 x 30.
        var character = new MonsterInstance { ModelType = dov.Name, Monster = dov, Potential = 880 };
        var drinks = new ImproveCharacterPotentialRequest { TrainingClass = PotentialTrainingClass.C, PotentialToAdd = 3 };

        character.ApplyChange(drinks, 60);

        // 880 and 910 of 6000: the first step is still whole, then 100 - 466.67 x 0.1517 and x 0.1565.
        Assert.Equal(880 + 30 + 29 + 26, character.Potential);

        // Applying and pricing must both refuse a count that is negative or far too large.
        foreach (var steps in new[] { -1, int.MaxValue })
        {
            drinks.PotentialToAdd = steps;
            Assert.Throws<InvalidOperationException>(() => character.ApplyChange(drinks, 60));
            Assert.Throws<InvalidOperationException>(() => Tables.CostToImproveCharacterPotential(drinks));
        }
    }

    [Theory]
    [InlineData(1, 0, 0, 0, true)]
    [InlineData(2, 0, 0, 0, false)] // The last step needs rank 11.
    [InlineData(3, 0, 0, 0, false)] // There is no such step.
    [InlineData(1, 41, 0, 0, false)]
    [InlineData(0, 40, 40, 9, true)]
    [InlineData(0, 0, 0, 10, false)] // Peculiarity stays below the player's rank.
    [InlineData(0, 0, -1, 0, false)]
    [InlineData(-1, 0, 0, 0, false)]
    [InlineData(0, int.MaxValue, 0, 0, false)]
    public void Equipment_takes_all_of_an_improvement_or_nothing(int steps, int history, int arcane, int peculiarity, bool possible)
    {
        // At rank 10 the step of level 20 can be reached and that of level 21 can't, so the track
        // tests both sides of the bound.
        var presets = new BattleStatPresets { EquipablePresets = new() { ["Ring"] = [new() { Level = 1 }, new() { Level = 20 }, new() { Level = 21 }] } };
        var ring = new AccessoryInstance { ModelType = "Ring", ID = "1", Accessory = new Accessory { Name = "Ring", PresetTrack = "Ring" } };

        var applied = ring.ApplyChange(
            new ImproveAccessoryRequest
            {
                BattleStatIndexToAdd = steps,
                HistoryLevelsToAdd = history,
                ArcaneLevelsToAdd = arcane,
                PeculiarityRanksToAdd = peculiarity,
            },
            playerRank: 10,
            new BattleStatPresetProvider(presets));

        Assert.Equal(possible, applied);
        // The ring starts with zeros, so success leaves exactly the requested numbers and refusal
        // leaves zeros. With 1 step and 41 history levels, the step must not be kept although it
        // would be possible alone.
        Assert.Equal(
            possible ? (steps, history, arcane, peculiarity) : default,
            (ring.BattleStatTrackIndex, ring.HistoryLevel, ring.ArcaneLevel, ring.PeculiarityRank));
    }
}
