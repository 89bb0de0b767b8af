/*
 * Pins down what buff components do in small battles: triggers, stat and damage factors, hit
 * points, turn order, protection, removal and the waiting list. A test registers conditions,
 * targetings, buffs and abilities by name in an Arena, calls Start, hands buffs out with Give and
 * then causes an event through the arena or its Battle. Reactions may wait in a queue, so Settle
 * runs them before the buffs are read, unless the arena call has done that itself. Two theories
 * draw their cases from the tables Triggers and HpChanges. Expected numbers rest on the arena's
 * stats, such as 1000 hit points for a monster.
 */
using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What each kind of buff component does.</summary>
public class BattleBuffKindsTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each case, so buffs, wounds and elapsed time
    /// do not carry over between tests.
    /// </summary>
    private readonly Arena arena = new(home: 2, away: 2);

    /// <summary>
    /// The table of triggers is static and cannot reach the arena field, so an event receives the
    /// arena and the buff's holder when it runs.
    /// </summary>
    private delegate void Event(Arena arena, BattleMonsterInstance holder);

    /// <summary>Each gives "Mark" to its holder when its event comes, and not when another one comes.</summary>
    public static TheoryData<string> Triggers => [.. triggers.Keys];

    /// <summary>
    /// Other is a near miss that runs first, Own the event that must trigger. Both happen in one
    /// battle and add up: after 99 time units nothing may have happened, and 1 more completes the
    /// 100. The near misses mark the borders of a kind, such as damage dealt against damage taken,
    /// or, for allies entering, the holder's own entry. The component objects are static and the
    /// theory below writes to them, so another test that used this table would share them.
    /// </summary>
    private static readonly Dictionary<string, (TriggeredBuffComponent Component, Event Other, Event Own)> triggers = new()
    {
        ["after time"] = (new BuffAfterTimeBuffComponent { Time = 100 }, (a, _) => a.PassTime(99), (a, _) => a.PassTime(1)),
        ["battle start"] = (new BuffOnBattleStartBuffComponent(), (a, _) => a.Battle.NotifyTurnStart(), (a, _) => a.Battle.NotifyBattleStarted()),
        ["turn start"] = (new BuffOnTurnStartBuffComponent(), (a, _) => a.Battle.NotifyOnTurn(), (a, _) => a.Battle.NotifyTurnStart()),
        ["on turn"] = (new BuffOnTurnBuffComponent(), (a, _) => a.Battle.NotifyTurnStart(), (a, _) => a.Battle.NotifyOnTurn()),
        ["turn end"] = (new BuffOnTurnEndBuffComponent(), (a, _) => a.Battle.NotifyTurnEnd(a.Home2), (a, h) => a.Battle.NotifyTurnEnd(h)),
        ["an enemy's turn end"] = (new BuffOnTurnEndBuffComponent { ActiveMonsterCondition = "Anyone", OnEnemyTurnOnly = true },
            (a, _) => a.Battle.NotifyTurnEnd(a.Home2), (a, _) => a.Battle.NotifyTurnEnd(a.Away1)),
        ["an ally's turn end"] = (new BuffOnTurnEndBuffComponent { ActiveMonsterCondition = "Anyone", OnAllyTurnOnly = true },
            (a, _) => a.Battle.NotifyTurnEnd(a.Away1), (a, _) => a.Battle.NotifyTurnEnd(a.Home2)),
        ["hit"] = (new BuffOnHitBuffComponent(), (a, h) => a.Damage(a.Away1, h, 1), (a, h) => a.Damage(h, a.Away1, 1)),
        ["hurt"] = (new BuffOnHurtBuffComponent(), (a, h) => a.Damage(h, a.Away1, 1), (a, h) => a.Damage(a.Away1, h, 1)),
        ["death"] = (new BuffOnDeathBuffComponent(), (a, _) => a.PassTime(1), (a, _) => a.Battle.NotifyMonsterDeath(null, a.Away1)),
        ["ally death"] = (new BuffOnAllyDeathBuffComponent(), (a, _) => a.Battle.NotifyMonsterDeath(null, a.Away1),
            (a, _) => a.Battle.NotifyMonsterDeath(null, a.Home2)),
        ["enemy death"] = (new BuffOnEnemyDeathBuffComponent(), (a, _) => a.Battle.NotifyMonsterDeath(null, a.Home2),
            (a, _) => a.Battle.NotifyMonsterDeath(null, a.Away1)),
        ["own death"] = (new RevengeBuffComponent(), (a, _) => a.Battle.NotifyMonsterDeath(null, a.Home2), (a, h) => h.NotifyDied(a.Battle)),
        ["entering"] = (new EnterBattleBuffComponent(), (a, _) => a.Battle.NotifyMonstersEntered([a.Away1]), (a, h) => a.Battle.NotifyMonstersEntered([h])),
        ["enemies entering"] = (new OthersEnterBuffComponent { OnEnemyEnterOnly = true }, (a, _) => a.Battle.NotifyMonstersEntered([a.Home2]),
            (a, _) => a.Battle.NotifyMonstersEntered([a.Away1])),
        ["allies entering"] = (new OthersEnterBuffComponent { OnAllyEnterOnly = true }, (a, h) => a.Battle.NotifyMonstersEntered([a.Away1, h]),
            (a, _) => a.Battle.NotifyMonstersEntered([a.Home2])),
    };

    /// <summary>
    /// The case carries the name and looks up the rest in the table. Both events hit the same buff
    /// in the same battle: a trigger that is too eager fails at the first assertion, a deaf one at
    /// the second.
    /// </summary>
    [Theory]
    [MemberData(nameof(Triggers))]
    public void A_triggered_buff_answers_its_event_only(string name)
    {
        var (component, other, own) = triggers[name];
        (component.Buffs, component.Targeting) = (["Mark"], "Self");
        // A condition without components, which lets whoever has the turn pass. The two turn end
        // cases with a side name it in ActiveMonsterCondition.
        arena.Condition("Anyone");
        arena.Buff("Trigger", component);
        arena.Start();
        arena.Give("Trigger", arena.Home1);

        other(arena, arena.Home1);
        // Without this the missing Mark would prove nothing, because the reaction could still be
        // waiting in the queue.
        arena.Settle();
        Assert.DoesNotContain(arena.Home1.Buffs, buff => buff.ModelType == "Mark");

        own(arena, arena.Home1);
        arena.Settle();
        Assert.Contains(arena.Home1.Buffs, buff => buff.ModelType == "Mark");
    }

    /// <summary>
    /// Both reactions aim back: SourceIsTarget sends Mark to the one who dealt the damage,
    /// TargetKiller to the one noted as SourceOfDeath. The first round gives both an event but no
    /// outcome, the second lets both through.
    /// </summary>
    [Fact]
    public void A_reaction_can_aim_at_the_other_one_and_draws_before_it_is_cancelled()
    {
        arena.Buff("Thorns", new BuffOnHurtBuffComponent { Buffs = ["Mark"], Targeting = "Self", SourceIsTarget = true, CancelFromDamageFlags = ["Needle"] });
        arena.Buff("Letter", new RevengeBuffComponent { Buffs = ["Mark"], TargetKiller = true });
        arena.Start();
        arena.Give("Thorns", arena.Home1);
        arena.Give("Letter", arena.Home1);
        // Put in after Start and the two gifts, so the count holds no draws from before the
        // reactions.
        var random = new FixedRandom(0.1);
        arena.Battle.Random = random;

        arena.Battle.DealDamage(new Damage(1, arena.Away1, arena.Home1) { NotifyHurt = true, Flags = ["Needle"] }, true);
        arena.Home1.NotifyDied(arena.Battle);
        arena.Settle();
        // Needle cancels Thorns, and Letter finds no killer because SourceOfDeath is not set yet.
        // Still there are two draws for two reactions. A check moved ahead of the draw would shift
        // the random numbers that follow it in a battle.
        Assert.Empty(arena.Away1.Buffs);
        Assert.Equal(2, random.Draws);

        arena.Damage(arena.Away1, arena.Home1, 1);
        arena.Home1.SourceOfDeath = arena.Away1;
        arena.Home1.NotifyDied(arena.Battle);
        arena.Settle();
        // One Mark comes from Thorns and one from Letter; the second stands beside the first
        // instead of taking its place.
        Assert.Equal(2, arena.Away1.Buffs.Count);
    }

    /// <summary>
    /// TargetIsTarget aims at the monster that was hit, and KeepTargetingCondition still holds it
    /// against the condition of the targeting, fewer than 500 hit points. Away1 has about 1000 and
    /// gets nothing; Away2 has 400 and gets Mark.
    /// </summary>
    [Fact]
    public void A_reaction_to_the_other_one_can_keep_to_its_rule()
    {
        arena.Condition("Weak", new HpValueLessThanBattleCondition { HpValue = 500 });
        arena.Add(new BattleTargeting { Name = "Weak", TargetAll = true, TargetingCondition = "Weak" });
        arena.Buff("Trip", new BuffOnHitBuffComponent { Buffs = ["Mark"], Targeting = "Weak", TargetIsTarget = true, KeepTargetingCondition = true });
        arena.Buff("Greet", new OthersEnterBuffComponent { Buffs = ["Mark"], EntreeIsTarget = true });
        arena.Start();
        arena.Give("Trip", arena.Home1);
        arena.Away2.Hp = 400;

        arena.Damage(arena.Home1, arena.Away1, 1);
        arena.Damage(arena.Home1, arena.Away2, 1);
        // Read without Settle: arena.Damage has carried the reactions out by the time it returns.
        Assert.Equal((0, 1), (arena.Away1.Buffs.Count, arena.Away2.Buffs.Count));

        arena.Give("Greet", arena.Home2);
        arena.Battle.NotifyMonstersEntered([arena.Away1]);
        arena.Settle();
        // Away1 had no buff until now, so this one comes from Greet. EntreeIsTarget is enough to
        // find the target; the component names no Targeting.
        Assert.Single(arena.Away1.Buffs);
    }

    /// <summary>
    /// Scalars are added to 1, the sum is multiplied with the base stat and the product is cut to a
    /// whole number. The steps cover removal at once and through the queue, a scalar bound to a
    /// condition, and the lower bound.
    /// </summary>
    [Fact]
    public void Stat_scalars_add_up_in_single_precision_and_end_with_their_buff()
    {
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 0.5f });
        arena.Buff("Up", new BattleStatScalarBuffComponent { Stat = BattleStats.Atk, Scalar = 0.3f });
        arena.Buff("Down", new BattleStatScalarBuffComponent { Stat = BattleStats.Atk, Scalar = -0.5f });
        arena.Buff("Frail", new BattleStatScalarBuffComponent { Stat = BattleStats.HP, Scalar = -2 });
        arena.Buff("Desperate", new BattleStatScalarBuffComponent { Stat = BattleStats.MAtk, Scalar = 1, Condition = "Hurt" });
        // The base is written into the lineup before Start, because the battle takes its monsters'
        // stats from there.
        foreach (var stats in arena.HomeLineup.OverrideStats!.Values)
        {
            stats[BattleStats.Atk] = 1000;
        }

        arena.Start();
        var up = arena.Give("Up", arena.Home1);
        var down = arena.Give("Down", arena.Home1);
        // In single precision 1 + 0.3f - 0.5f gives about 0.79999995, and 1000 times that is cut
        // to 799. In double precision, or with the two scalars summed before the 1 is added, the
        // result would be 800.
        Assert.Equal(799, arena.Home1.Atk);

        // RemoveBuff works at once and needs no Settle, while the queued removal below takes
        // effect when the queue runs.
        arena.Battle.RemoveBuff(down);
        Assert.Equal(1300, arena.Home1.Atk);
        arena.Battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(up));
        arena.Settle();
        Assert.Equal(1000, arena.Home1.Atk);

        arena.Give("Desperate", arena.Home1);
        // At full health the condition fails and 500 is the plain value. At 499 of 1000 the holder
        // is below half, and 1 + 1 doubles it.
        Assert.Equal(500, arena.Home1.MAtk);
        arena.Home1.Hp = 499;
        arena.Settle();
        Assert.Equal(1000, arena.Home1.MAtk);

        arena.Give("Frail", arena.Home2);
        // 1 - 2 is negative, so the maximum is held at 1, and the current hit points come down
        // with it.
        Assert.Equal((1, 1), (arena.Home2.MaxHp, arena.Home2.Hp));
    }

    /// <summary>
    /// Strong counts when its holder deals damage, Padded when its holder takes it. From Home1 to
    /// Away1 both apply, 100 times 2 times 0.5, which is 100. In the other direction neither does,
    /// which gives 100 as well. The flag Plain switches Strong off. What is compared is the amount
    /// returned, not the hit points.
    /// </summary>
    [Fact]
    public void Damage_factors_count_for_dealing_or_for_taking()
    {
        arena.Buff("Strong", new DamageScalorBuffComponent { DamageScalar = 2, CancelFromDamageFlags = ["Plain"] });
        arena.Buff("Padded", new ModifyDamageBuffComponent { DamageModifier = 0.5f });
        arena.Start();
        arena.Give("Strong", arena.Home1);
        arena.Give("Padded", arena.Away1);

        Assert.Equal(200, arena.Damage(arena.Home1, arena.Away2, 100, deal: false));
        Assert.Equal(100, arena.Damage(arena.Home1, arena.Away1, 100, deal: false));
        Assert.Equal(100, arena.Damage(arena.Away1, arena.Home1, 100, deal: false));
        Assert.Equal(100, arena.Battle.DealDamage(new Damage(100, arena.Home1, arena.Away2) { Flags = ["Plain"] }, false));
    }

    /// <summary>
    /// The two scalars of 0.5 multiply to 0.25. 150 becomes 37.5 and is cut to 37. 1 becomes 0.25
    /// and is raised to 1, so a cost does not vanish by shrinking, while a cost of 0 stays 0.
    /// </summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(0, 0)]
    [InlineData(150, 37)]
    public void Time_costs_shrink_but_not_to_nothing(int cost, int expected)
    {
        arena.Buff("Hurry", new ModifyTuBuffComponent { Scalar = 0.5f }, new ModifyTuBuffComponent { Scalar = 0.5f });
        arena.Start();
        arena.Give("Hurry", arena.Home1);
        Assert.Equal(expected, arena.Home1.ModifyTuAmount(cost));
    }

    /// <summary>
    /// The modifier is added to the stun's amount and may change its sign. The first stun moves
    /// Away1 from 20 to 120. With Steady the second amounts to 100 - 115 = -15, so Away1 comes
    /// forward to 105.
    /// </summary>
    [Fact]
    public void A_stun_pushes_back_and_modifiers_can_turn_it_around()
    {
        arena.Buff("Stun", new StunBuffComponent { Amount = 100 });
        arena.Buff("Steady", new StunModifyBuffComponent { Amount = -115 });
        arena.Start();
        Assert.Equal(20, arena.Battle.TuForMonster(arena.Away1));

        arena.Give("Stun", arena.Away1);
        Assert.Equal(120, arena.Battle.TuForMonster(arena.Away1));

        arena.Give("Steady", arena.Away1);
        arena.Give("Stun", arena.Away1);
        Assert.Equal(105, arena.Battle.TuForMonster(arena.Away1));
    }

    /// <summary>
    /// StackNames is compared with a buff's StackName, not with its ModelType: Nap goes by Sleep
    /// and is refused, Mark gets through. Giving a refused buff raises no error.
    /// </summary>
    [Fact]
    public void Immunity_refuses_by_stack_name()
    {
        arena.Buff("Awake", new ImmunityBuffComponent { StackNames = ["Sleep"] });
        arena.Buff("Nap").StackName = "Sleep";
        arena.Start();
        arena.Give("Awake", arena.Home1);
        arena.Give("Nap", arena.Home1);
        arena.Give("Mark", arena.Home1);
        Assert.Equal(["Awake", "Mark"], arena.Home1.Buffs.Select(buff => buff.ModelType));
    }

    /// <summary>Hit points before, the component, hit points after, the amount shown, and whether it counts as a wound.</summary>
    public static TheoryData<long, AdjustHpBuffComponent, long, long, bool> HpChanges => new()
    {
        { 1000, new FlatAdjustHpBuffComponent { Amount = 250 }, 750, 250, true },
        { 1000, new FlatAdjustHpBuffComponent { Amount = -5 }, 999, 1, true },
        { 1000, new PercentAdjustHpBuffComponent { Percent = 0.1f }, 900, 100, true },
        { 950, new PercentAdjustHpBuffComponent { Percent = -0.1f }, 1000, -100, false },
        { 950, new PercentAdjustHpBuffComponent(), 950, 0, false },
        { 900, new FixedPercentAdjustHpBuffComponent { Percent = 0.5f }, 500, 400, true },
        { 300, new FixedPercentAdjustHpBuffComponent { Percent = 0.5f }, 299, 1, true },
        { 250, new LifeFlipBuffComponent(), 750, -500, false },
        { 900, new LifeFlipBuffComponent(), 100, 800, false },
        { 400, new InstantDeathBuffComponent(), 0, 400, false },
    };

    /// <summary>
    /// The maximum is 1000. A flat loss costs at least 1, so -5 takes 1. A percentage counts from
    /// the maximum, and healing is shown uncapped: 950 + 100 ends at 1000 but shows -100. A fixed
    /// percentage sets the holder to 500; one who is already below, as at 300, loses 1. A life flip
    /// turns 250 into 1000 - 250 = 750. Flips and instant death may lower hit points without
    /// counting as a wound.
    /// </summary>
    [Theory]
    [MemberData(nameof(HpChanges))]
    public void Hit_points_change_once_whatever_the_elements(long before, AdjustHpBuffComponent component, long after, long shown, bool isWound)
    {
        component.AbilityEffect = "Show";
        arena.Buff("Change", component);
        // Ends when its holder is hurt, and so tells a wound from another loss of hit points.
        arena.Buff("Fragile", new RemoveOnHurtBuffComponent());
        // Both sides get the same element, and the expected numbers contain no factor for it.
        arena.Record("Home1").Element = arena.Record("Away1").Element = Element.Light;
        arena.Start();
        arena.Give("Fragile", arena.Away1);
        // Writing Hp directly is no wound; otherwise Fragile would be gone before the change, and
        // the cases that expect no wound would fail.
        arena.Away1.Hp = before;
        arena.Give("Change", arena.Away1, arena.Home1);

        Assert.Equal(isWound, !arena.Away1.Buffs.Exists(buff => buff.ModelType == "Fragile"));
        Assert.Equal(after, arena.Away1.Hp);
        Assert.Equal(shown, arena.View.Packets.OfType<EffectBattlePacket>().Last().effects.Single().damage);
    }

    /// <summary>
    /// Spirit is 4 after the start. 4 + 4 gives 8, and 8 + 4 = 12 is capped at 10.
    /// </summary>
    [Fact]
    public void Spirit_given_stays_within_ten()
    {
        arena.Buff("Cheer", new AddSpiritBuffComponent { Spirit = 4 });
        arena.Start();
        arena.Give("Cheer", arena.Home1);
        Assert.Equal(8, arena.Home1.Spirit);
        arena.Give("Cheer", arena.Home1);
        Assert.Equal(10, arena.Home1.Spirit);
    }

    /// <summary>
    /// The percentages count per time unit: 1 percent of 1000 over 5 units is 50. With both at 0
    /// the loss is still 1. DamageThreshold is a share of the maximum below which the damage does
    /// not go: from 250, a loss of 100 stops at 200, and at 200 even the minimum of 1 falls away.
    /// DoesNotKill spares a holder who is already at 1; from 2 the loss of 100 still ends at 0.
    /// </summary>
    [Theory]
    [InlineData(1000, 10, 0, 0, false, 40, 0)]
    [InlineData(1000, 0, 1, 0, false, 5, 950)]
    [InlineData(1000, 0, 0, 0, false, 5, 999)]
    [InlineData(250, 0, 1, 0.2, false, 10, 200)]
    [InlineData(200, 0, 1, 0.2, false, 10, 200)]
    [InlineData(1, 0, 1, 0, true, 10, 1)]
    [InlineData(2, 0, 1, 0, true, 10, 0)]
    public void Damage_over_time_grows_with_the_time(long before, float ofAttack, float ofHp, float threshold, bool spares, int tu, long after)
    {
        arena.Buff("Chill", new DamageOverTimeBuffComponent
        {
            PercentOfAttack = ofAttack,
            PercentOfHp = ofHp,
            DamageThreshold = threshold,
            DoesNotKill = spares,
        });
        arena.Start();
        arena.Away1.Hp = before;
        arena.Give("Chill", arena.Away1, arena.Home1);
        arena.PassTime(tu);
        Assert.Equal(after, arena.Away1.Hp);
    }

    /// <summary>
    /// The stretches last 1 and 80 units, yet both buffs together give 100 in all. If 5 percent of
    /// 1000 were multiplied by 80 units, Home1 would be full.
    /// </summary>
    [Fact]
    public void Healing_over_time_is_the_same_however_long_it_was()
    {
        arena.Buff("Milk", new HealOverTimeBuffComponent { PercentOfHp = 5 });
        arena.Buff("Song", new HealOverTimeBuffComponent { PercentOfAttack = 50 });
        arena.Start();
        arena.Home1.Hp = 100;
        arena.Give("Milk", arena.Home1);
        arena.Give("Song", arena.Home1);
        arena.PassTime(1);
        arena.PassTime(80);
        Assert.Equal(200, arena.Home1.Hp);
    }

    /// <summary>
    /// A lost turn still notifies the turn, so Dream gives Mark although Home2 does nothing. Of the
    /// two delays in the buff the first one counts: 10, not 80 and not their sum.
    /// </summary>
    [Fact]
    public void A_lost_turn_is_a_turn_and_pushes_the_holder_back_by_the_first_delay()
    {
        arena.Buff("Nap", new LoseTurnBuffComponent { DelayTime = 10 }, new LoseTurnBuffComponent { DelayTime = 80 });
        arena.Buff("Dream", new BuffOnTurnBuffComponent { Buffs = ["Mark"], Targeting = "Self" });
        arena.Start();
        arena.Give("Nap", arena.Home2);
        arena.Give("Dream", arena.Home2);
        arena.Act("Hit", arena.Away1);

        // Away1 already has the time to which the delay leads, and keeps its place.
        Assert.Equal(arena.Away1, arena.Battle.ActiveMonster);
        // Home2 was due at 10 and would move to 20, where Away1 stands, so it lands one behind at
        // 21. With Away1 now active at 0, that reads 1.
        Assert.Equal(1, arena.Battle.TuForMonster(arena.Home2));
        Assert.Contains(arena.Home2.Buffs, buff => buff.ModelType == "Mark");
    }

    /// <summary>
    /// The ability aims at Friends, but OverrideTargetToSelf brings the buff to the caster. Without
    /// the extra turn Home2 would be next.
    /// </summary>
    [Fact]
    public void An_extra_turn_comes_next()
    {
        arena.Buff("Again", new GetTurnBuffComponent());
        arena.Ability("AfterYou", "Friends", new ApplyBuffAbilityComponent { Buffs = ["Again"], OverrideTargetToSelf = true });
        arena.Start();
        arena.Act("AfterYou");
        Assert.Equal(arena.Home1, arena.Battle.ActiveMonster);
    }

    /// <summary>
    /// A chance of 1 leaves nothing to the dice. The guard steps in for an ability that does
    /// damage: the targets name Away2, and guards holds the pair of guard and guarded. Pat merely
    /// applies a buff, so it reaches Away1 and reports no guard.
    /// </summary>
    [Fact]
    public void A_guard_takes_the_hit_but_not_the_kindness()
    {
        arena.Buff("Guard", new GuardBuffComponent { Chance = 1 });
        arena.Ability("Pat", "One", new ApplyBuffAbilityComponent { Buffs = ["Mark"] });
        arena.Start();
        arena.Give("Guard", arena.Away2);

        var hit = arena.Act("Hit", arena.Away1);
        Assert.Equal([arena.Away2.Id], hit.targets);
        Assert.Equal([(arena.Away2.Id, arena.Away1.Id)], hit.guards);

        var pat = arena.Act("Pat", arena.Away1);
        Assert.Equal([arena.Away1.Id], pat.targets);
        Assert.Empty(pat.guards);
    }

    /// <summary>
    /// Stealth takes its holder out of the targets while someone else is left to hit. As the sole
    /// target Away1 can be hit; beside Away2 it is skipped and shows Miss. The scalars of 0.1 keep
    /// both alive for the second ability.
    /// </summary>
    [Fact]
    public void Stealth_hides_among_several_until_it_is_used_up()
    {
        arena.Buff("Hidden", new StealthBuffComponent { TriggersAllowed = 2, ActivateEffect = "Miss", CancelFromAbilityFlags = ["Loud"] });
        arena.Ability("Sweep", "Enemies", new DamageAbilityComponent { BaseDamageScalar = 0.1f });
        arena.Ability("Bell", "Enemies", new DamageAbilityComponent { BaseDamageScalar = 0.1f }).Flags = ["Loud"];
        arena.Start();
        arena.Give("Hidden", arena.Away1);
        Assert.True(arena.Away1.CanAbilityHit(arena.Battle, arena.Home1, [arena.Away1], null));

        Assert.Equal([arena.Away2.Id], arena.Act("Sweep").targets);
        Assert.Equal("Miss", arena.View.Packets.OfType<EffectBattlePacket>().Single().effects.Single().effect);
        // The flag Loud overrides the hiding, so Bell reaches both, and after it the buff is gone.
        Assert.Equal([arena.Away1.Id, arena.Away2.Id], arena.Act("Bell").targets);
        Assert.Empty(arena.Away1.Buffs);
    }

    /// <summary>
    /// An instant death can be withstood if it sets AllowBlockDeath. SoftCurse leaves Away1 at 1
    /// without a SourceOfDeath and uses up the single trigger of Tough. Curse does not allow it and
    /// takes Away2 to 0.
    /// </summary>
    [Fact]
    public void Holding_ground_saves_from_one_blow_that_is_not_the_last_word()
    {
        arena.Buff("Tough", new HoldGroundBuffComponent { TriggersAllowed = 1, ActivateEffect = "Stand", IgnoredEffect = "Slip" });
        arena.Buff("Curse", new InstantDeathBuffComponent());
        arena.Buff("SoftCurse", new InstantDeathBuffComponent { AllowBlockDeath = true });
        arena.Start();

        arena.Give("Tough", arena.Away1);
        arena.Give("SoftCurse", arena.Away1);
        Assert.Equal(1, arena.Away1.Hp);
        Assert.Null(arena.Away1.SourceOfDeath);
        Assert.DoesNotContain(arena.Away1.Buffs, buff => buff.ModelType == "Tough");

        arena.Give("Tough", arena.Away2);
        arena.Give("Curse", arena.Away2);
        Assert.Equal(0, arena.Away2.Hp);
        // Tough reports before the curse it answers, so each pair starts with its effect: Stand
        // when it held, Slip when it was ignored, the latter as a debuff icon. The curses name no
        // effect and show null.
        Assert.Equal(
            [("Stand", false), (null, false), ("Slip", true), (null, false)],
            arena.View.Packets.OfType<EffectBattlePacket>().SelectMany(packet => packet.effects).Select(effect => (effect.effect, effect.isDebuffIcon)));
    }

    /// <summary>
    /// The blow of 50 would kill from 1 as from 2. The buff needs more than 1 hit point unless
    /// TriggerAtOneHp is set, and a flag listed in CancelFromDamageFlags beats it even then. To be
    /// saved means to be left with 1.
    /// </summary>
    [Theory]
    [InlineData(2, false, null, true)]
    [InlineData(1, false, null, false)]
    [InlineData(1, true, null, true)]
    [InlineData(2, true, "Final", false)]
    public void Holding_ground_needs_a_rest_of_strength(long before, bool evenAtOne, string? flag, bool isSaved)
    {
        arena.Buff("Tough", new HoldGroundBuffComponent { TriggerAtOneHp = evenAtOne, CancelFromDamageFlags = ["Final"] });
        arena.Start();
        arena.Give("Tough", arena.Away1);
        arena.Away1.Hp = before;
        arena.Battle.DealDamage(new Damage(50, arena.Home1, arena.Away1) { Flags = flag == null ? null : [flag] }, true);
        Assert.Equal(isSaved ? 1 : 0, arena.Away1.Hp);
    }

    /// <summary>
    /// One holder carries four buffs with Home2 as their source and loses them one after another.
    /// The steps build on each other, so a changed order changes the counts.
    /// </summary>
    [Fact]
    public void Buffs_end_with_turns_wounds_and_their_source()
    {
        arena.Buff("TwoTurns", new RemoveAfterTurnsBuffComponent { Turns = 2 });
        arena.Buff("Fragile", new RemoveOnHurtBuffComponent { IgnoreSelfDamage = true });
        arena.Buff("Vow", new RemoveOnSourceDeathBuffComponent());
        arena.Buff("Song", new RemoveOnSourceLeaveBuffComponent());
        arena.Start();
        var holder = arena.Home1;
        foreach (var buff in new[] { "TwoTurns", "Fragile", "Vow", "Song" })
        {
            arena.Give(buff, holder, arena.Home2);
        }

        // Fragile ignores the holder's own blow and ends with that of Away1. TwoTurns counts the
        // turn ends of its holder, so the one of Home2 between them changes nothing. Song ends
        // when the source leaves; Vow outlasts that and ends when the source dies.
        Expect(4, () => arena.Damage(holder, holder, 1));
        Expect(3, () => arena.Damage(arena.Away1, holder, 1));
        Expect(3, () => arena.Battle.NotifyTurnEnd(holder));
        Expect(3, () => arena.Battle.NotifyTurnEnd(arena.Home2));
        Expect(2, () => arena.Battle.NotifyTurnEnd(holder));
        Expect(1, () => arena.Battle.NotifyMonstersLeft([arena.Home2]));
        Expect(0, () => arena.Battle.NotifyMonsterDeath(null, arena.Home2));

        // Settles before it counts, because a removal may still be waiting in the queue.
        void Expect(int held, Action action)
        {
            action();
            arena.Settle();
            Assert.Equal(held, holder.Buffs.Count);
        }
    }

    /// <summary>
    /// Soup is there after 299 of its 300 units and gone after one more. Shawl shares the stack
    /// name Neck with Scarf, replaces it and stands at the end of the list. Mark sets no duration
    /// here and stays.
    /// </summary>
    [Fact]
    public void A_buff_lasts_its_time_or_until_one_of_its_stack_name_takes_its_place()
    {
        arena.Buff("Soup").Duration = 300;
        arena.Buff("Scarf").StackName = arena.Buff("Shawl").StackName = "Neck";
        arena.Start();
        arena.Give("Mark", arena.Home1);
        arena.Give("Soup", arena.Home1);
        arena.Give("Scarf", arena.Home1);
        arena.PassTime(299);
        arena.Give("Shawl", arena.Home1);
        Assert.Equal(["Mark", "Soup", "Shawl"], arena.Home1.Buffs.Select(buff => buff.ModelType));

        arena.PassTime(1);
        Assert.Equal(["Mark", "Shawl"], arena.Home1.Buffs.Select(buff => buff.ModelType));

        // A duration of 0 does not mean endless: the buff goes when time is next counted, even if
        // 0 units pass. It also shows that buffs can be registered after Start.
        arena.Buff("Blink").Duration = 0;
        arena.Give("Blink", arena.Home1);
        arena.PassTime(0);
        Assert.Equal(["Mark", "Shawl"], arena.Home1.Buffs.Select(buff => buff.ModelType));
    }

    /// <summary>
    /// Queueing the removal silences the buff before it is gone. From then on it does not guard and
    /// misses the turn start, but it still answers the start of the battle.
    /// </summary>
    [Fact]
    public void A_buff_on_its_way_out_hears_nothing_but_the_start_of_the_battle()
    {
        arena.Buff(
            "Vow",
            new GuardBuffComponent(),
            new BuffOnTurnStartBuffComponent { Buffs = ["Mark"], Targeting = "Self" },
            new BuffOnBattleStartBuffComponent { Buffs = ["Mark"], Targeting = "Self" });
        arena.Start();
        var vow = arena.Give("Vow", arena.Home1);
        Assert.True(arena.Home1.IsProtector());

        arena.Battle.QueueBetweenStepAction(new RemoveBuffBetweenStepAction(vow));
        arena.Battle.NotifyTurnStart();
        arena.Battle.NotifyBattleStarted();
        Assert.False(arena.Home1.IsProtector());
        arena.Settle();
        // The one Mark comes from the battle start; a second would mean that the turn start was
        // heard too. Vow itself has left by now.
        Assert.Equal(["Mark"], arena.Home1.Buffs.Select(buff => buff.ModelType));
    }

    /// <summary>
    /// Window lists Cold, its own stack name, and must not remove itself. Rain goes by Wet and is
    /// removed; Mark is not on the list.
    /// </summary>
    [Fact]
    public void Removal_by_stack_name_spares_the_buff_that_does_it()
    {
        arena.Buff("Rain").StackName = "Wet";
        arena.Buff("Window", new RemoveBuffsBuffComponent { StackNames = ["Wet", "Cold"] }).StackName = "Cold";
        arena.Start();
        arena.Give("Rain", arena.Home1);
        arena.Give("Mark", arena.Home1);
        arena.Give("Window", arena.Home1);
        Assert.Equal(["Mark", "Window"], arena.Home1.Buffs.Select(buff => buff.ModelType));
    }

    /// <summary>
    /// Four of the seven home monsters take the field, so 5, 6 and 7 wait. Each step starts from
    /// the list that the one before has left.
    /// </summary>
    [Fact]
    public void Waiting_lists_turn_shrink_and_grow()
    {
        var crowd = new Arena(home: 7, away: 1);
        crowd.Buff("LastFirst", new ReinforcementMoveBackToFrontBuffComponent());
        crowd.Buff("FirstLast", new ReinforcementMoveFrontToBackBuffComponent());
        crowd.Buff("WrongTrain", new InstantLastReinforcementDeathBuffComponent());
        crowd.Buff("Company", new SummonMonsterBuffComponent { ModelType = "Away1", LineupPosition = 0 });
        crowd.Start();

        // The last comes to the front, the front goes back to the end, the last dies, and a
        // summoned copy of Away1 enters at position 0.
        Expect("LastFirst", "7 5 6");
        Expect("FirstLast", "5 6 7");
        Expect("WrongTrain", "5 6");
        Expect("Company", "1 5 6");
        Assert.True(crowd.Home.Reinforcements[0].Summoned);

        void Expect(string buff, string waiting)
        {
            // Company is held by Away1 but comes from Home1, and the summoned monster joins the
            // bench of Home: the source decides the side. The digits are the last characters of
            // the model types, so the 1 stands for Away1.
            crowd.Give(buff, buff == "Company" ? crowd["Away1"] : crowd["Home1"], crowd["Home1"]);
            Assert.Equal(waiting, string.Join(" ", crowd.Home.Reinforcements.Select(monster => monster.Mi!.ModelType[^1])));
        }
    }

    /// <summary>
    /// The home side has free places, so a monster sent to the bench comes straight back in the
    /// same turn. Its 37 hit points must not be refilled on the way.
    /// </summary>
    [Fact]
    public void A_monster_sent_back_returns_with_its_wounds_and_without_its_buffs()
    {
        arena.Buff("Exit", new SendToReinforcementsBuffComponent());
        arena.Ability("Leave", "Self", new ApplyBuffAbilityComponent { Buffs = ["Exit"] });
        arena.Start();
        var actor = arena.Home1;
        actor.Hp = 37;
        arena.Give("Mark", actor);

        arena.Act("Leave");

        Assert.Contains(actor, arena.Home.ActiveMonsters);
        Assert.Equal(37, actor.Hp);
        Assert.Empty(actor.Buffs);
        // Four monsters in total: the returned one is neither lost nor listed twice.
        Assert.Equal(4, arena.Battle.GetTeams().Sum(team => team.Field.Count));
    }

    /// <summary>
    /// These two components leave a stun as it is: the duration stays 200 and is not cut by 50, and
    /// Away1 still moves from 20 to 120.
    /// </summary>
    [Fact]
    public void Two_kinds_are_only_held()
    {
        arena.Buff("Calm", new StunAbsorbBuffComponent(), new ReduceBuffDurationBuffComponent { Reduction = 50 });
        arena.Buff("Stun", new StunBuffComponent { Amount = 100 }).Duration = 200;
        arena.Start();
        arena.Give("Calm", arena.Away1);
        Assert.Equal(200, arena.Give("Stun", arena.Away1).DurationLeft);
        Assert.Equal(120, arena.Battle.TuForMonster(arena.Away1));
    }
}
