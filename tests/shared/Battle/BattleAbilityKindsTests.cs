using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

/// <summary>What each kind of ability component does.</summary>
public class BattleAbilityKindsTests
{
    private readonly Arena arena = new(home: 3, away: 3);

    [Theory]
    [InlineData(150, 100, 200, 50)]
    [InlineData(100, 200, 200, 20)]
    [InlineData(100, 100, 200, 40)]
    public void Damage_grows_with_the_difference_and_shrinks_with_the_ratio(long attack, long defence, long power, long damage)
    {
        Assert.Equal(damage, DamageAbilityComponent.CalculateScaledDamage(attack, defence, power, 0.2f));
    }

    [Fact]
    public void A_hit_adds_what_its_conditions_allow_and_throws_some_back()
    {
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 1 });
        arena.Ability("Strike", "Enemies", new DamageAbilityComponent
        {
            TargetDamageScalars = [1, 0.5f],
            TargetDamageScalarConditions = ["Hurt"],
            SourceDamageScalars = [4, 0.5f],
            SourceDamageScalarConditions = ["Hurt"],
            ReflectDamagePercent = 0.1f,
        });
        arena.Record("Home1").Element = Element.Light;
        arena.Start();
        arena.Away2.Hp = 900;

        var attack = arena.Act("Strike");

        Assert.Equal([200, 300, 200], attack.abilityEffects.Select(effect => effect.damage));
        Assert.Equal(600, arena.Away2.Hp);
        Assert.Equal(1000 - 70, arena.Home1.Hp);
    }

    [Fact]
    public void Components_that_lack_what_they_need_tell_it()
    {
        arena.Ability("Odd", "One", new DamageAbilityComponent(), new ApplyBuffAbilityComponent()).DamageType = DamageType.NoDamage;
        arena.Start();
        arena.Act("Odd", arena.Away1);
        Assert.Equal(["Tried to do damage when DamageType was NoDamage", "Ability Odd tried to apply buff but it was null"], arena.View.Errors);
        Assert.Equal(999, arena.Away1.Hp);
    }

    [Fact]
    public void A_time_strike_hurts_more_the_longer_the_target_still_waits()
    {
        var strike = new DamageAbilityComponent { TimeStrikeTargetTu = 100, TimeStrikeScalar = 1 };
        arena.Ability("Early", "One", strike);
        arena.Start();

        Assert.Equal(1.3f, strike.TotalScalorOnTarget(arena.Battle, arena.Home1, arena.Away1));
        arena.Battle.MoveMonsterToTu(arena.Away1, 300);
        Assert.Equal(2f, strike.TotalScalorOnTarget(arena.Battle, arena.Home1, arena.Away1));
    }

    [Fact]
    public void A_heal_stops_at_the_maximum_and_reports_all_of_it()
    {
        arena.Ability("Tea", "Friends", new HealAbilityComponent { StatToUse = BattleStats.Atk, HealScalar = 0.5f });
        arena.Start();
        arena.Home2.Hp = 900;

        var attack = arena.Act("Tea");

        Assert.Equal(1000, arena.Home2.Hp);
        Assert.All(attack.abilityEffects, effect => Assert.Equal(-250, effect.damage));
    }

    [Fact]
    public void Buffs_are_applied_at_once_with_a_draw_for_each_target()
    {
        arena.Condition("Second", new CurrentTuGreaterThanBattleCondition { Tu = 35 });
        arena.Ability("Mark", "Enemies", new ApplyBuffAbilityComponent { Buffs = ["Mark"], ChanceToApply = 0.5f, ApplyCondition = "Second" });
        arena.Start();
        var random = new FixedRandom(0.4, 0.4, 0.5);
        arena.Battle.Random = random;

        var attack = arena.Act("Mark");

        Assert.Equal(3, random.Draws);
        Assert.Empty(arena.Away1.Buffs);
        Assert.Single(arena.Away2.Buffs);
        Assert.Empty(arena["Away3"].Buffs);
        Assert.Equal([arena.Away2.Id], attack.abilityEffects.Select(effect => effect.target));
        Assert.Equal([arena["Away3"].Id], attack.missed);
    }

    [Fact]
    public void Spirit_goes_to_the_user_for_each_target_that_qualifies()
    {
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 1 });
        var clap = arena.Ability("Clap", "Friends", new AddSpiritAbilityComponent { Spirit = 2, TargetCondition = "Hurt" });
        (clap.SpiritCost, clap.TeamSpiritCost) = (1, 3);
        arena.Start();
        arena.Home2.Hp = arena["Home3"].Hp = 10;

        var attack = arena.Act("Clap");

        Assert.Equal(4 + 2 * 2 - 1, arena.Home1.Spirit);
        Assert.Equal(4, arena.Home2.Spirit);
        Assert.Equal(4 - 3, arena.Home.Spirit);
        Assert.Equal([arena.Home2.Id, arena["Home3"].Id], attack.abilityEffects.Select(effect => effect.target));
    }

    [Fact]
    public void A_reckless_user_may_drop_dead_and_nothing_prevents_it()
    {
        arena.Buff("Tough", new HoldGroundBuffComponent());
        arena.Ability("Finale", "One", new ChanceToDieAbilityComponent { Chance = 0.5f });
        arena.Start();
        arena.Give("Tough", arena.Home1);
        var user = arena.Home1;
        arena.Battle.Random = new FixedRandom(0.3);

        var attack = arena.Act("Finale", arena.Away1);

        Assert.Contains(user, arena.Home.DeadMonsters);
        Assert.Equal((user.Id, 1000, 0), (attack.abilityEffects[0].target, attack.abilityEffects[0].damage, attack.abilityEffects[0].remainingHp));
    }

    public static TheoryData<AbilityComponent> Blows => [new DamageAbilityComponent(), new BossSalvoAbilityComponent()];

    [Theory]
    [MemberData(nameof(Blows))]
    public void A_blow_is_felt_by_its_target_then_by_its_user_and_names_the_killer(AbilityComponent blow)
    {
        arena.Ability("Blow", "One", blow);
        arena.Buff("Ink");
        arena.Buff("Wax");
        arena.Buff("Zeal", new BuffOnHitBuffComponent { Buffs = ["Wax"], Targeting = "Self" });
        arena.Buff("Thorns", new BuffOnHurtBuffComponent { Buffs = ["Ink"], SourceIsTarget = true });
        arena.Buff("Letter", new RevengeBuffComponent { Buffs = ["Mark"], TargetKiller = true });
        arena.Start();
        var killer = arena.Home1;
        arena.Give("Zeal", killer);
        arena.Give("Thorns", arena.Away1);
        arena.Give("Letter", arena.Away1);
        arena.Away1.Hp = 50;

        arena.Act("Blow", arena.Away1);

        Assert.Equal(["Zeal", "Ink", "Wax", "Mark"], killer.Buffs.Select(buff => buff.ModelType));
    }

    [Fact]
    public void A_sacrifice_takes_the_last_one_waiting()
    {
        var full = new Arena(home: 6, away: 1);
        full.Ability("Send", "Self", new SacrificeAbilityComponent());
        full.Start();
        var last = full["Home6"];

        full.Act("Send");
        Assert.Equal([last], full.Home.DeadMonsters);
        Assert.Equal([full["Home5"]], full.Home.Reinforcements);
    }

    [Fact]
    public void A_volley_alternates_between_two_targets_and_announces_each_hit()
    {
        var duel = new Arena(home: 1, away: 2);
        duel.Ability("Volley", "Enemies", new BossSalvoAbilityComponent { NumberOfAttacks = 3, TargetHighestPowerWeight = 1 });
        duel.Start();
        duel.Act("Volley");

        var hits = duel.View.Packets.OfType<MonsterAttackPacket>().ToList();
        Assert.Equal([duel.Away1.Id, duel.Away2.Id, duel.Away1.Id], hits.Select(hit => hit.abilityEffects.Single().target));
        Assert.Equal([2, 1, 1], hits.Select(hit => hit.targets.Count));
    }

    [Fact]
    public void A_volley_tells_what_each_hit_sets_off_before_the_next()
    {
        var duel = new Arena(home: 1, away: 2);
        duel.Buff("Tough", new HoldGroundBuffComponent { ActivateEffect = "Stand" });
        duel.Ability("Volley", "Enemies", new BossSalvoAbilityComponent { NumberOfAttacks = 3 });
        duel.Start();
        duel.Give("Tough", duel.Away1);
        duel.Give("Tough", duel.Away2);
        duel.Away1.Hp = duel.Away2.Hp = 50;
        duel.View.Packets.Clear();

        duel.Act("Volley");

        Assert.StartsWith("Attack Effect Attack Effect Attack Update", duel.PacketKinds);
        Assert.Single(duel.Away.DeadMonsters);
    }

    [Fact]
    public void A_volley_seeks_the_strongest_and_spares_whom_it_just_hit()
    {
        arena.AwayLineup.OverrideStats![arena.AwayLineup.Lineup![1]][BattleStats.Atk] = 501;
        arena.Ability("Volley", "Enemies", new BossSalvoAbilityComponent { NumberOfAttacks = 3, TargetHighestPowerWeight = 0.5f });
        arena.Start();

        // To the strongest; it was hit last, so to one of the others; not to the strongest, and not to the last one again.
        var random = new FixedRandom(0.4, 0.4, 0.6, 0.9, 0.6, 0.1);
        arena.Battle.Random = random;
        arena.Act("Volley");

        Assert.Equal("Away2 Away3 Away1", VolleyTargets());
        Assert.Equal(6, random.Draws);
    }

    [Fact]
    public void A_volley_is_drawn_to_guards_and_ends_with_its_last_target()
    {
        arena.Buff("Guard", new GuardBuffComponent { Chance = 1 });
        arena.Ability("Volley", "Enemies", new BossSalvoAbilityComponent { BaseDamageScalar = 20, NumberOfAttacks = 9, TargetHighestPowerWeight = 1 });
        arena.Start();
        arena.Give("Guard", arena["Away3"]);

        arena.Act("Volley");

        Assert.Equal("Away3 Away1 Away2", VolleyTargets());
        Assert.Equal([1, 0, 0], arena.View.Packets.OfType<MonsterAttackPacket>().Select(static x => x.guards.Count));
        Assert.Equal("Home", arena.Battle.Winner);
    }

    [Fact]
    public void What_volleys_took_can_not_be_healed_back_or_survived()
    {
        var duel = new Arena(home: 1, away: 1);
        duel.Buff("Tough", new HoldGroundBuffComponent());
        duel.Ability("Volley", "Enemies", new BossSalvoAbilityComponent { BaseDamageScalar = 3 });
        duel.Start();
        var target = duel.Away1;

        duel.Act("Volley");
        Assert.Equal(700, target.Hp);

        target.Hp = 900;
        duel.Pass();
        Assert.Equal(500, duel.Act("Volley").abilityEffects.Single().damage);
        Assert.Equal(400, target.Hp);

        duel.Give("Tough", target);
        duel.Pass();
        duel.Act("Volley");
        duel.Pass();
        duel.Act("Volley");
        Assert.Equal("Home", duel.Battle.Winner);
    }

    private string VolleyTargets() => string.Join(' ', arena.View.Packets.OfType<MonsterAttackPacket>()
        .Select(hit => arena.Battle.MonsterForId(hit.abilityEffects.Single().target).Mi!.ModelType));
}
