/*
 * Checks the battle rules on a small made-up arena: what a blow takes, whom a targeting rule
 * finds, when a condition holds and which skill the computer picks. Tests shape records, buffs,
 * skills and named conditions first, then call Start, and set hit points or give buffs after that.
 * The two tables feed one theory each, and their expected results depend on the scene which that
 * theory builds, so table and scene have to change together. The last test needs no battle: it
 * checks how a file of ability components becomes one dictionary.
 */
using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

/// <summary>Damage, targets, conditions and the computer's choices.</summary>
public class BattleRulesTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so every case may change its
    /// arena freely.
    /// </summary>
    private readonly Arena arena = new(home: 3, away: 3);

    /// <summary>
    /// An advantage multiplies by 1.25, a disadvantage by 0.8. Light has the advantage over itself
    /// but not over Dark. Earth against Water turns 9 into 11.25 and so into 12. A hit takes at
    /// least 1, even when the amount is -50.
    /// </summary>
    [Theory]
    [InlineData(Element.Fire, Element.Earth, 100, 125)]
    [InlineData(Element.Earth, Element.Fire, 100, 80)]
    [InlineData(Element.Light, Element.Light, 100, 125)]
    [InlineData(Element.Light, Element.Dark, 100, 100)]
    [InlineData(Element.Earth, Element.Water, 9, 12)]
    [InlineData(Element.Fire, Element.Fire, -50, 1)]
    public void Elements_multiply_and_the_rest_is_rounded_up(Element attacker, Element defender, long amount, long expected)
    {
        arena.Record("Home1").Element = attacker;
        arena.Record("Away1").Element = defender;
        arena.Start();
        Assert.Equal(expected, arena.Damage(arena.Home1, arena.Away1, amount));
        Assert.Equal(1000 - expected, arena.Away1.Hp);
    }

    [Fact]
    public void A_hit_can_leave_a_rest_and_war_wins_weaken()
    {
        arena.HomeLineup.WarWins = 10;
        arena.Start();
        Assert.Equal((437, 875, 500), (arena.Home1.Atk, arena.Home1.MaxHp, arena.Home1.Strength));
        // The blow exceeds the target's hit points, but MinimumRemainingHp stops it at 7. As the
        // target lives, AssignKiller must not record a source of death.
        arena.Battle.DealDamage(new Damage(5000, arena.Home1, arena.Away1) { MinimumRemainingHp = 7, AssignKiller = true }, true);
        Assert.Equal(7, arena.Away1.Hp);
        Assert.Null(arena.Away1.SourceOfDeath);
    }

    /// <summary>The rule, its targets when Home1 acts, whether the player must choose, and the number of draws.</summary>
    public static TheoryData<BattleTargeting, string, bool, int> Rules => new()
    {
        { new BattleTargeting { TargetAll = true }, "H1 H2 H3 A1 A2 A3", false, 0 },
        { new BattleTargeting { TargetAllFriendly = true, ExcludeSelf = true }, "H2 H3", false, 0 },
        { new BattleTargeting { TargetAllEnemy = true, TargetingCondition = "Hurt" }, "A2 A3", false, 0 },
        { new BattleTargeting { Self = true, TargetingCondition = "Hurt" }, "", false, 0 },
        { new BattleTargeting { EnemyTargets = 1 }, "", true, 0 },
        { new BattleTargeting { EnemyTargets = 1, MonsterRanker = MonsterRanker.CurrentHP }, "A3", false, 0 },
        { new BattleTargeting { EnemyTargets = 2, MonsterRanker = MonsterRanker.CurrentHP, RankDescending = true }, "A1 A2", false, 0 },
        { new BattleTargeting { FriendlyTargets = 1, MonsterRanker = MonsterRanker.CurrentTU }, "H1", false, 0 },
        { new BattleTargeting { EnemyTargets = 2, EnemyRandom = true }, "A2 A1", false, 3 },
        { new BattleTargeting { Self = true, FriendlyTargets = 1, FriendlyRandom = true, ExcludeSelf = true }, "H3", false, 2 },
    };

    /// <summary>
    /// Hit points of 1000, 800 and 300 make A3 the lowest and A1, A2 the two highest. The random
    /// rows fit one draw per candidate, with the lowest numbers chosen: the enemies draw 0.5, 0.2
    /// and 0.8, so A2 comes before A1; with Home1 excluded, H2 draws 0.5 and H3 0.2, so H3 is
    /// taken.
    /// </summary>
    [Theory]
    [MemberData(nameof(Rules))]
    public void A_rule_finds_its_targets(BattleTargeting rule, string expected, bool mustChoose, int draws)
    {
        // HpPercent is a fraction, so 1 means full health. Home1 is unhurt, which is why the row
        // with Self finds nobody.
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 1 });
        arena.Start();
        arena.Away2.Hp = 800;
        arena["Away3"].Hp = 300;
        var random = new FixedRandom(0.5, 0.2, 0.8);
        // Set after Start, so draws made while the battle begins aren't counted.
        arena.Battle.Random = random;

        // Select is lazy: the names are built when Join walks the sequence, so the draws and
        // errors must be read after that.
        var targets = rule.ResolveTargets(arena.Home1, arena.Battle).Select(target => $"{target.Mi!.ModelType[0]}{target.Mi.ModelType[^1]}");
        Assert.Equal(expected, string.Join(" ", targets));
        Assert.Equal((mustChoose, draws), (rule.ShowTargeting, random.Draws));
        Assert.Equal(mustChoose, arena.View.Errors.Count == 1);
    }

    /// <summary>Conditions that Home1 meets, each with one that it doesn't. It has 500 of 1000 hit points, a marked friend and one waiting.</summary>
    public static TheoryData<BattleCondition, BattleCondition> Questions => new()
    {
        { new HpPercentLessThanBattleCondition { HpPercent = 0.51f }, new HpPercentLessThanBattleCondition { HpPercent = 0.5f } },
        { new HpPercentGreaterThanBattleCondition { HpPercent = 0.49f }, new HpPercentGreaterThanBattleCondition { HpPercent = 0.5f } },
        { new HpValueLessThanBattleCondition { HpValue = 501 }, new HpValueLessThanBattleCondition { HpValue = 500 } },
        { new HpValueGreaterThanBattleCondition { HpValue = 499 }, new HpValueGreaterThanBattleCondition { HpValue = 500 } },
        { new AllyReinforcementCountBattleCondition { Count = 1 }, new AllyReinforcementCountBattleCondition { Count = 2 } },
        { new AllyReinforcementCountLessThanBattleCondition { Count = 2 }, new AllyReinforcementCountLessThanBattleCondition { Count = 1 } },
        { new EnemyReinforcementCountBattleCondition(), new EnemyReinforcementCountBattleCondition { Count = 1 } },
        { new EnemyReinforcementCountLessThanBattleCondition { Count = 1 }, new EnemyReinforcementCountLessThanBattleCondition() },
        { new MyTeamLastMonsterCondition { Condition = "Waiting" }, new MyTeamLastMonsterCondition { Condition = "Marked" } },
        { new AllyReinforcementCountBattleCondition(), new EnemyTeamLastMonsterCondition { Condition = "Anyone" } },
        { new MonsterElementBattleCondition { Elements = [Element.Water, Element.Fire] }, new MonsterElementBattleCondition { Elements = [Element.Dark] } },
        { new BuffStackNameBattleCondition { StackName = "Ink" }, new BuffStackNameBattleCondition() },
        { new BuffTagBattleCondition { Tag = "Stain" }, new BuffTagBattleCondition { Tag = "Blessing" } },
        { new AbilityFlagBattleCondition { Flag = "Loud" }, new AbilityFlagBattleCondition { Flag = "Soft" } },
        { new KillsMadeBattleCondition(), new KillsMadeBattleCondition { RequiredKills = 1 } },
        { new KillsMadeBattleCondition(), new MonsterSummonedBattleCondition() },
        { new TeamSpiritEqualToBattleCondition { Spirit = 4 }, new TeamSpiritEqualToBattleCondition { Spirit = 3 } },
        { new TeamSpiritLessThanBattleCondition { Spirit = 5 }, new TeamSpiritLessThanBattleCondition { Spirit = 4 } },
        { new TeamSpiritGreaterThanBattleCondition { Spirit = 3 }, new TeamSpiritGreaterThanBattleCondition { Spirit = 4 } },
        { new EnemyTeamSpiritEqualToBattleCondition { Spirit = 7 }, new EnemyTeamSpiritEqualToBattleCondition { Spirit = 4 } },
        { new EnemyTeamSpiritLessThanBattleCondition { Spirit = 8 }, new EnemyTeamSpiritLessThanBattleCondition { Spirit = 7 } },
        { new EnemyTeamSpiritGreaterThanBattleCondition { Spirit = 6 }, new EnemyTeamSpiritGreaterThanBattleCondition { Spirit = 7 } },
        { new TimeInBattleBattleCondition { RequiredTime = 50 }, new TimeInBattleBattleCondition { RequiredTime = 51 } },
        { new BattleTimeBattleCondition { RequiredTime = 50 }, new BattleTimeBattleCondition { RequiredTime = 51 } },
        { new CurrentTuLessThanBattleCondition { Tu = 1 }, new CurrentTuLessThanBattleCondition() },
        { new CurrentTuGreaterThanBattleCondition { Tu = -1 }, new CurrentTuGreaterThanBattleCondition() },
        { new TeamMonsterBattleCondition { Condition = "Marked" }, new TeamMonsterBattleCondition { Condition = "Marked", MatchesNeeded = 3 } },
        { new EnemyTeamMonsterBattleCondition { Condition = "Anyone", MatchesNeeded = 3 }, new EnemyTeamMonsterBattleCondition { Condition = "Marked" } },
        { new InBattleMonsterBattleCondition { Condition = "Anyone", MatchesNeeded = 7 },
            new InBattleMonsterBattleCondition { Condition = "Anyone", MatchesNeeded = 8 } },
    };

    /// <summary>
    /// Many rows put their two conditions on either side of a bound, which shows that it is strict:
    /// at 500 hit points, less than 501 holds and less than 500 doesn't. Two rows pair different
    /// kinds, and there the first condition only fills its place.
    /// </summary>
    [Theory]
    [MemberData(nameof(Questions))]
    public void A_monster_meets_conditions(BattleCondition yes, BattleCondition no)
    {
        // Five at home leave one in reserve, as four have seats; with three enemies that makes the
        // seven in battle of the last row. The shared arena is too small for a reserve.
        var scene = new Arena(home: 5, away: 3);
        scene.Condition("Anyone");
        scene.Condition("Marked", new BuffStackNameBattleCondition { StackName = "Ink" });
        scene.Condition("Waiting", new CurrentTuLessThanBattleCondition());
        // The buff is called Inked but stacks as Ink, so a condition that compared the buff's own
        // name would fail its row.
        var ink = scene.Buff("Inked");
        (ink.StackName, ink.Tags) = ("Ink", ["Stain"]);
        scene.Get<Ability>("Hit")!.Flags = ["Loud"];
        scene.Start();
        scene.Give("Inked", scene.Home1);
        scene.Give("Inked", scene.Home2);
        scene.Home1.Hp = 500;
        scene.PassTime(50);
        // The enemy's 7 differs from the 4 at home, so a condition that read the wrong team's
        // spirit would be noticed.
        scene.Away.Spirit = 7;

        Assert.True(scene.Condition("Yes", yes).IsConditionMet(scene.Home1, scene.Battle));
        Assert.False(scene.Condition("No", no).IsConditionMet(scene.Home1, scene.Battle));
    }

    [Fact]
    public void Conditions_combine_with_or_before_all_else()
    {
        // Yes has no conditions and therefore holds for everyone; No is one that Home1 with full
        // health doesn't meet.
        arena.Condition("Yes");
        arena.Condition("No", new HpValueLessThanBattleCondition());
        arena.Start();

        // One name that holds in OrConditions settles the matter, whatever the failing condition
        // beside it says. If none holds, the rest decides, and with nothing else set that means
        // yes. AndConditions need every name, while one that holds in NotConditions is enough to
        // refuse.
        Expect(true, new() { OrConditions = ["No", "Yes"], HpValueLessThanBattleCondition = new() });
        Expect(true, new() { OrConditions = ["No"] });
        Expect(false, new() { AndConditions = ["Yes", "No"] });
        Expect(false, new() { NotConditions = ["No", "Yes"] });
        Expect(true, new() { AndConditions = ["Yes"], NotConditions = ["No"] });

        void Expect(bool met, MonsterConditions conditions) => Assert.Equal(met, conditions.IsConditionMet(arena.Home1, arena.Battle));
    }

    [Fact]
    public void The_computer_finishes_what_it_can_before_its_favourite()
    {
        arena.Ability("Storm", "Enemies", new DamageAbilityComponent()).AIPriority = 9;
        arena.Buff("Hidden", new StealthBuffComponent());
        arena.Record("Home1").ActiveSkills = ["Hit", "Storm"];
        arena.Start();
        (arena.Away1.Hp, arena.Away2.Hp, arena["Away3"].Hp) = (101, 50, 102);
        // Away3 with 102 would survive Storm, so Hit is chosen, which can finish somebody. The
        // picks here fit a rule by which a skill for several targets counts as finishing only if
        // no enemy is left.
        Assert.Equal("Hit", arena.Battle.ResolveAiForActive().ability);

        // One point less and all three fall to Storm, so its priority decides. These numbers hang
        // on the damage that the arena's monsters do.
        arena["Away3"].Hp = 101;
        Assert.Equal("Storm", arena.Battle.ResolveAiForActive().ability);

        // The storm doesn't hit hidden monsters.
        arena.Give("Hidden", arena["Away3"]);
        Assert.Equal("Hit", arena.Battle.ResolveAiForActive().ability);
    }

    [Fact]
    public void The_computer_takes_protectors_first_then_whom_it_hurts_most()
    {
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 1 });
        arena.Buff("Guard", new GuardBuffComponent());
        // Scalars and conditions belong together by position: this scalar counts only against hurt
        // targets, so Hit does the most to Away2.
        arena.Ability("Hit", "One", new DamageAbilityComponent { TargetDamageScalars = [1], TargetDamageScalarConditions = ["Hurt"] });
        arena.Start();
        arena.Away2.Hp = 900;
        Assert.Equal([arena.Away2.Id], arena.Battle.ResolveAiForActive().targets);

        // Away3 is unhurt and would take less, yet a guard comes before the one who takes the most
        // damage.
        arena.Give("Guard", arena["Away3"]);
        Assert.Equal([arena["Away3"].Id], arena.Battle.ResolveAiForActive().targets);
    }

    [Fact]
    public void The_computer_avoids_bad_targets_and_passes_when_nothing_is_left()
    {
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 1 });
        arena.Add(new AbilityAI { Name = "Gentle", BadTargetConditions = ["Hurt"] });
        arena.Get<Ability>("Hit")!.AbilityAI = "Gentle";
        arena.Start();
        // Gentle counts hurt monsters as bad targets, which leaves only Away2.
        arena.Away1.Hp = arena["Away3"].Hp = 500;
        Assert.Equal([arena.Away2.Id], arena.Battle.ResolveAiForActive().targets);

        // The team can't pay 9, so the computer passes and logs it. Single also proves that the
        // choice before logged no error.
        arena.Get<Ability>("Hit")!.SpiritCost = 9;
        Assert.Equal(Ability.PASS_ABILITY, arena.Battle.ResolveAiForActive().ability);
        Assert.Equal("AI did not find ability to use for: Home1. Using pass instead", arena.View.Errors.Single());
    }

    [Fact]
    public void The_computer_falls_back_on_what_finds_no_good_target_and_forgets_whom_it_meant()
    {
        arena.Condition("Anyone");
        arena.Condition("Nobody", new HpValueLessThanBattleCondition());
        // Shy counts everyone as a bad target, so Hit can only be a last resort, and the targeting
        // rule named Nobody finds no friend at all.
        arena.Add(new AbilityAI { Name = "Shy", BadTargetConditions = ["Anyone"] });
        arena.Add(new BattleTargeting { Name = "Nobody", FriendlyTargets = 1, TargetingCondition = "Nobody" });
        arena.Get<Ability>("Hit")!.AbilityAI = "Shy";
        arena.Ability("Tea", "Nobody").AIPriority = 1;
        arena.Start();
        Assert.Single(arena.Battle.ResolveAiForActive().targets!);

        // The computer sees this change although the battle has started. Tea finds nobody, so Hit
        // is the fallback again, now with an empty list instead of a target left from an earlier
        // attempt.
        arena.Record("Home1").ActiveSkills = ["Hit", "Tea"];
        var pick = arena.Battle.ResolveAiForActive();
        Assert.Equal("Hit", pick.ability);
        Assert.Empty(pick.targets!);
    }

    [Fact]
    public void A_component_file_must_name_every_kind_and_the_last_kind_wins_a_name()
    {
        var file = new AbilityComponentFile();
        // Reflection gives each kind an empty dictionary, so a kind added later needs no change
        // here.
        foreach (var kind in typeof(AbilityComponentFile).GetProperties())
        {
            kind.SetValue(file, Activator.CreateInstance(kind.PropertyType));
        }

        file.DamageAbilityComponent!["Same"] = new DamageAbilityComponent();
        file.SacrificeAbilityComponent!["Same"] = new SacrificeAbilityComponent();
        Assert.IsType<SacrificeAbilityComponent>(file.BuildDictionary()["Same"]);

        // A kind that is null, unlike an empty one, is refused, and the message names it.
        file.HealAbilityComponent = null;
        Assert.Contains("HealAbilityComponent", Assert.Throws<InvalidDataException>(file.BuildDictionary).Message);
    }
}
