namespace Brindle.Battle;

/// <summary>The files that decide a fight, besides what its recording holds.</summary>
public static class BattleCatalogues
{
    private static readonly string[] files =
    [
        .. new[]
        {
            typeof(Buff), typeof(BuffComponent), typeof(Ability), typeof(AbilityComponent), typeof(AbilityConfig), typeof(BattleTargeting),
            typeof(AbilityEffect), typeof(Monster), typeof(PostCard),
            typeof(Accessory), typeof(SubAccessory), typeof(Spirit), typeof(Gem), typeof(MonsterConditions), typeof(AbilityAI), typeof(BattleStatPresets),
        }.Select(static x => x.Name + ".json"),
    ];

    /// <summary>Returns a number that changes with any of the files.</summary>
    /// <param name="writeTimes">The time of each file's last change, by the file's name.</param>
    public static long EditionOf(IReadOnlyDictionary<string, long> writeTimes) =>
        files.Aggregate(0L, (sum, file) => unchecked(sum * 31 + writeTimes.GetValueOrDefault(file)));
}
