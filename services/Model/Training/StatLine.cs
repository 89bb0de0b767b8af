using Brindle.Battle;

namespace Nightlore;

/// <summary>One stat of a character, and what the next step adds to it.</summary>
public sealed record StatLine(string NameKey, long Value, long Gain)
{
    private static readonly BattleStats[] shown = [BattleStats.HP, BattleStats.Atk, BattleStats.PAtk, BattleStats.MAtk, BattleStats.PDef, BattleStats.MDef];

    public long Next => Value + Gain;
    public bool HasGain => Gain > 0;

    /// <summary>True when any of the lines has a gain, so that all of them leave room for one and their numbers are aligned.</summary>
    public bool HasRoom { get; private init; }

    /// <summary>The stats that count in a fight, with all that strengthens the player's characters.</summary>
    /// <param name="next">The character after the step.</param>
    public static StatLine[] Of(MonsterInstanceDetails? now, MonsterInstanceDetails? next = null)
    {
        if (now is null)
            return [.. shown.Select(static x => new StatLine(x.ToString(), 0, 0))];
        var (values, later) = (StatsOf(now), next is null ? null : StatsOf(next));
        var hasRoom = later is not null && shown.Any(x => later.GetValueOrDefault(x) > values.GetValueOrDefault(x));
        return [.. shown.Select(x => new StatLine(x.ToString(), values.GetValueOrDefault(x),
            later is null ? 0 : later.GetValueOrDefault(x) - values.GetValueOrDefault(x)) { HasRoom = hasRoom })];
    }

    private static Dictionary<BattleStats, long> StatsOf(MonsterInstanceDetails details)
    {
        details.CacheAllSingletonsIfNeeded();
        return details.Instance.CalculateBattleStats(details.Rank, details.BattleStatPreset,
            details.RelationshipBuffs, 0, details.CacheProvider.CampusStatBonus, 1);
    }
}
