using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>One of those who fought, as the result shows them.</summary>
/// <param name="Share">The damage, as a part of the most that anybody on the same side has done.</param>
public sealed record BattleFighterSummary(Monster Monster, int Level, long Damage, float Share);

/// <summary>What a battle came to for one side: all its damage, and those who have done most.</summary>
public sealed record BattleSummary(int Turns, long Damage, ListModel<BattleFighterSummary> Fighters);

/// <summary>Counts what the packets of a battle tell, also those that nobody sees because they are skipped.</summary>
public sealed class BattleTally
{
    private const int FightersShown = 4;

    private readonly Dictionary<int, long> damage = [];
    private BattleUpdatePacket? beginning;
    private int turns;

    public void Count(RemoteBattlePacket packet)
    {
        switch (packet)
        {
            case BattleUpdatePacket update:
                beginning ??= update;
                break;
            case MonsterAttackPacket attack:
                turns++;
                Count(attack.abilityEffects);
                break;
            case EffectBattlePacket later:
                Count(later.effects);
                break;
        }
    }

    /// <param name="uid">Whose side.</param>
    /// <param name="inFront">Is there in any case.</param>
    public BattleSummary? Of(string? uid, Monster? inFront)
    {
        if (beginning is null)
            return null;
        var data = beginning.team1.Id == uid ? beginning.team1 : beginning.team2;
        var team = BattleTeam.FromData(data);
        BattleMonsterInstance[] all = [.. team.Field, .. team.Reinforcements];
        if (all.Length == 0)
            return null;
        var most = Math.Max(1, all.Max(DamageOf));
        var shown = all.OrderByDescending(x => inFront is not null && x.Mi?.ModelType == inFront.Name).ThenByDescending(DamageOf).Take(FightersShown).ToHashSet();
        return new(turns, all.Sum(DamageOf), [.. all.Where(shown.Contains).Select(x =>
            new BattleFighterSummary(x.Mi!.Monster!, Tables.CharLevel(x.Mi.Xp, 0), DamageOf(x), (float)DamageOf(x) / most))]);
    }

    private long DamageOf(BattleMonsterInstance fighter) => damage.GetValueOrDefault(fighter.Id);

    private void Count(List<EffectEntry> effects)
    {
        foreach (var effect in effects)
        {
            if (effect is { damage: > 0 })
                damage[effect.user] = damage.GetValueOrDefault(effect.user) + effect.damage;
        }
    }
}

public sealed class BattleFighterCell : ListElementT<BattleFighterSummary>;

[DefaultListElement(typeof(BattleFighterCell))]
public sealed class BattleFighterList : ListModelContentProvider<BattleFighterSummary>;
