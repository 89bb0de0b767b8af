/*
 * Guards the course of whole battles by condensing twenty of them into one number. Crowd builds
 * the same setup afresh for each seed, with the computer playing both sides, so Start runs a
 * battle to its end without input. The packets that reached the view are then digested and folded
 * into the running total.
 */
using Brindle.Battle;
using Xunit;

namespace Nightlore.Tests;

public class BattleHistoryTests
{
    /// <summary>
    /// Client and server fight every battle alike, and replays fight it again. One draw more, or in another order, and this number
    /// changes: then battles that were already fought end differently.
    /// </summary>
    [Fact]
    public void Battles_once_fought_go_the_same_way_again()
    {
        var history = 0UL;
        for (var seed = 0; seed < 20; seed++)
        {
            // Multiplying by 31 makes the order of the battles count, not just their content; the
            // unsigned total wraps on overflow. Update packets are filtered out, so a change in
            // those alone leaves the number as it is.
            history = history * 31 + PacketDigest.Of(Crowd().Start(seed).View.Packets.FindAll(packet => packet is not BattleUpdatePacket));
        }

        Assert.Equal(3573432019698395171UL, history);
    }

    /// <summary>Six against six, with something of everything that draws or orders.</summary>
    private static Arena Crowd()
    {
        var arena = new Arena(home: 6, away: 6);
        arena.Condition("Hurt", new HpPercentLessThanBattleCondition { HpPercent = 0.6f });
        arena.Condition("Marked", new BuffStackNameBattleCondition { StackName = "Mark" });
        arena.Add(new AbilityAI { Name = "Hunter", GoodTargetConditions = ["Hurt"], BadTargetConditions = ["Marked"] });
        arena.Add(new BattleTargeting { Name = "Two", EnemyTargets = 2, EnemyRandom = true });
        arena.Add(new BattleTargeting { Name = "Pair", EnemyTargets = 2 });
        arena.Add(new BattleTargeting { Name = "Friend", FriendlyTargets = 1, TargetingCondition = "Hurt" });
        arena.Add(new BattleTargeting { Name = "Ally", FriendlyTargets = 1, FriendlyRandom = true, ExcludeSelf = true });

        arena.Buff("Mark").StackName = "Mark";
        arena.Buff("Guard", new GuardBuffComponent { Chance = 0.5f });
        arena.Buff("Hidden", new StealthBuffComponent { TriggersAllowed = 3 });
        arena.Buff("Thorns", new BuffOnHurtBuffComponent { Buffs = ["Mark"], Targeting = "Two", ChanceToTrigger = 0.5f });
        arena.Buff("Song", new BuffOnTurnStartBuffComponent { Buffs = ["Hidden"], Targeting = "Ally", ChanceToTrigger = 0.3f });
        arena.Buff("Stun", new StunBuffComponent { Amount = 25 });

        // Takes the place of the Hit that the arena brings along. Its extra scalar depends on
        // Mark, so buffs given earlier influence later damage.
        arena.Ability("Hit", "One", new DamageAbilityComponent { TargetDamageScalars = [1], TargetDamageScalarConditions = ["Marked"] });
        arena.Ability("Hunt", "Pair", new DamageAbilityComponent(),
            new ApplyBuffAbilityComponent { Buffs = ["Mark"], ChanceToApply = 0.5f }).AbilityAI = "Hunter";
        arena.Ability("Storm", "Two", new DamageAbilityComponent { BaseDamageScalar = 2 }, new ApplyBuffAbilityComponent { Buffs = ["Stun"] }).SpiritCost = 2;
        // Costs and use limits make the computer switch abilities in the course of a battle.
        arena.Ability("Volley", "Enemies", new BossSalvoAbilityComponent { NumberOfAttacks = 4, TargetHighestPowerWeight = 0.5f }).UseLimit = 2;
        arena.Ability("Tea", "Friend", new HealAbilityComponent { StatToUse = BattleStats.Atk, HealScalar = 0.5f }).UseLimit = 1;
        arena.Get<Ability>("Hit")!.AIPriority = 1;

        // Entry i goes to monster i + 1 on both sides. The fifth and sixth begin on the bench, so
        // their entries matter once someone has fallen.
        string[][] passives = [["Guard"], ["Thorns"], ["Song"], ["Guard", "Thorns"], ["Hidden"], []];
        for (var i = 0; i < passives.Length; i++)
        {
            arena.Record($"Home{i + 1}").PassiveSkills = arena.Record($"Away{i + 1}").PassiveSkills = [.. passives[i]];
            arena.Record($"Home{i + 1}").ActiveSkills = arena.Record($"Away{i + 1}").ActiveSkills = ["Hit", "Hunt", "Storm", "Volley", "Tea"];
        }

        // With a side left to a player, Start would stop at the first prompt and the digest would
        // cover just the opening.
        arena.HomeLineup.AI = arena.AwayLineup.AI = true;
        return arena;
    }
}
