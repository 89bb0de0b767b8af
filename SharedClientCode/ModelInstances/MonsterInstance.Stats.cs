/*
 * Works out a character's stats and power from its training, equipment, relationship buffs and war
 * wins. CalculateBattleStatsNonAlloc gets the four base stats, blends them into six derived ones,
 * applies additions, multipliers and the war debuff to each of those, and rounds up at the very
 * end. Power sums the results from HP to MDef. The content records of the character and its pieces
 * must be cached beforehand, or the calculation throws. The count of worn sets lives in one map
 * per thread.
 */
using Duskmere;

namespace Brindle.Battle;

// Client and server must get the same numbers to the unit: every step is a 32-bit float, in this very order.
public sealed partial class MonsterInstance
{
    /// <summary>
    /// Four wins take 0.05 of each derived stat.
    /// </summary>
    public const float WAR_WIN_DEBUFF = 0.0125f;
    /// <summary>
    /// Reached at 80 wins, where 80 * 0.0125 would be 1 and leave nothing of the stat.
    /// </summary>
    public const float WAR_WIN_DEBUFF_MAX = 0.99999f;

    /// <summary>
    /// Counted from HP; it must match the number of entries in the derived span below.
    /// </summary>
    private const int DerivedStats = 6;

    /// <summary>
    /// Starts as null on every thread, so CountWornSets creates it on first use. An initializer
    /// would run for one thread only.
    /// </summary>
    [ThreadStatic]
    private static Dictionary<string, int>? wornSets;

    private Monster Record =>
        Monster ?? throw new InvalidOperationException($"The character \"{ModelType}\" has no content record.");

    /// <summary>The part of its stats that a character loses after its platoon has won so many fights in a war.</summary>
    public static float WarWinDebuff(int warWins) => MathF.Min(WAR_WIN_DEBUFF_MAX, warWins * WAR_WIN_DEBUFF);

    /// <summary>Whether the stat counts towards a character's power.</summary>
    public static bool IncludeStatInPowerCalculation(BattleStats stat) => stat is >= BattleStats.HP and <= BattleStats.MDef;

    public static long Power(Dictionary<BattleStats, long> stats)
    {
        var power = 0L;
        for (var stat = BattleStats.HP; stat <= BattleStats.MDef; stat++) power += stats.GetValueOrDefault(stat);
        return power;
    }

    public long Power(int playerRank, IBattleStatPresetProvider provider, RelationshipBuffs? buffs, int warWins, float campusStatBonus) =>
        Power(CalculateBattleStats(playerRank, provider, buffs, warWins, campusStatBonus, 1f));

    public Dictionary<BattleStats, long> CalculateBattleStats(
        int playerRank,
        IBattleStatPresetProvider provider,
        RelationshipBuffs? buffs,
        int warWins,
        float campusStatBonus,
        float finalBaseStatScalar)
    {
        var stats = new Dictionary<BattleStats, long>((int)BattleStats.MDef + 1);
        CalculateBattleStatsNonAlloc(playerRank, provider, buffs, warWins, campusStatBonus, finalBaseStatScalar, stats);
        return stats;
    }

    /// <summary>
    /// Fills the caller's map, so one map can serve many calls. A derived stat as an example: 800
    /// from the base stats and 200 from equipment, times an equipment multiplier of 1.5, make 1500;
    /// a fixed bonus of 100 makes 1600; a character multiplier of 2 makes 3200; four war wins leave
    /// 3040.
    /// </summary>
    public void CalculateBattleStatsNonAlloc(
        int playerRank,
        IBattleStatPresetProvider provider,
        RelationshipBuffs? buffs,
        int warWins,
        float campusStatBonus,
        float finalBaseStatScalar,
        Dictionary<BattleStats, long> stats)
    {
        stats.Clear();
        var level = Tables.CharLevel(Xp);
        var vitality = CalculateBaseStat(provider, BattleStats.Vitality, level, playerRank, buffs, finalBaseStatScalar);
        var willPower = CalculateBaseStat(provider, BattleStats.WillPower, level, playerRank, buffs, finalBaseStatScalar);
        var strength = CalculateBaseStat(provider, BattleStats.Strength, level, playerRank, buffs, finalBaseStatScalar);
        var intelligence = CalculateBaseStat(provider, BattleStats.Intelligence, level, playerRank, buffs, finalBaseStatScalar);

        // Entry i belongs to the stat HP + i, so the order must follow the enum. Vitality 1000 and
        // willpower 600 give HP 800 to start with.
        Span<float> derived =
        [
            (vitality + willPower) * 0.5f,
            (strength + intelligence) * 0.5f,
            strength,
            vitality,
            intelligence,
            willPower,
        ];
        // Counted once here, as the sets are the same for all six stats.
        var sets = CountWornSets(provider);
        var debuff = WarWinDebuff(warWins);
        for (var i = 0; i < DerivedStats; i++)
        {
            var stat = BattleStats.HP + i;
            var value = (derived[i] + CalculateDerivedStatAdditions(provider, stat)) * CalculateDerivedStatScalar(provider, stat, sets);

            // These bonuses come after the equipment's multiplier, so only the character's
            // multiplier raises them.
            if (buffs?.FixedBonuses != null && buffs.FixedBonuses.TryGetValue(stat, out var amount)) value += amount;
            if (buffs?.RankScaleBonuses != null && buffs.RankScaleBonuses.TryGetValue(stat, out var perRank)) value += playerRank * perRank;

            value *= CalculateCharacterDerivedStatScalars(stat, level, buffs?.PercentBonuses, campusStatBonus);
            derived[i] = value - value * debuff;
        }

        // The derived stats were built on the unrounded values. The war debuff doesn't touch these
        // four.
        stats[BattleStats.Vitality] = RoundUp(vitality);
        stats[BattleStats.WillPower] = RoundUp(willPower);
        stats[BattleStats.Strength] = RoundUp(strength);
        stats[BattleStats.Intelligence] = RoundUp(intelligence);
        for (var i = 0; i < DerivedStats; i++) stats[BattleStats.HP + i] = RoundUp(derived[i]);
    }

    /// <summary>What the character has by nature, 0 for a derived stat.</summary>
    public long BaseStat(BattleStats stat) => stat switch
    {
        BattleStats.Strength => Record.Strength,
        BattleStats.Vitality => Record.Vitality,
        BattleStats.WillPower => Record.WillPower,
        BattleStats.Intelligence => Record.Intelligence,
        _ => 0,
    };

    /// <summary>
    /// Level, limit breaks and training come first, then equipment, then buffs. Nature 100 at level
    /// 50 gives 100 * 0.04 * 50 + 100 = 300; two limit breaks at rank 70 add 70 * 2 * 18 = 2520;
    /// half of the potential adds 0.5 * 50 / 200 * (3000 + 1300) = 537.5.
    /// </summary>
    public float CalculateBaseStat(
        IBattleStatPresetProvider provider,
        BattleStats stat,
        int level,
        int playerRank,
        RelationshipBuffs? buffs,
        float finalBaseStatScalar)
    {
        var nature = (float)BaseStat(stat);
        var maxPotential = CurrentMaxPotential(playerRank);
        // The check keeps a maximum of 0 from being divided by. Potential above the maximum, as
        // when a lower rank is passed in, counts as fully trained.
        var trained = maxPotential > 0 ? MathF.Min(1f, (float)Potential / maxPotential) : 0f;
        var ranksAbove60 = Math.Max(0, playerRank - 60);

        var value = nature * 0.04f * level + nature;
        value += playerRank * LimitBreak * 18;
        value += trained * level / 200f * (nature * 30f + nature * ranksAbove60 * 1.3f);

        if (PostCard != null) value += PostCard.CalculateBaseStat(provider, this, stat, playerRank);
        if (MainAccessory != null) value += MainAccessory.CalculateBaseStat(provider, stat);
        foreach (var accessory in SubAccessories ?? [])
        {
            if (accessory != null) value += accessory.CalculateBaseStat(provider, stat);
        }

        if (buffs?.FixedBonuses != null && buffs.FixedBonuses.TryGetValue(stat, out var amount)) value += amount;
        if (buffs?.RankScaleBonuses != null && buffs.RankScaleBonuses.TryGetValue(stat, out var perRank)) value += playerRank * perRank;
        // The percentage acts on the whole sum, equipment and other bonuses included: a share of
        // 0.1 gives a factor of 1.1.
        if (buffs?.PercentBonuses != null && buffs.PercentBonuses.TryGetValue(stat, out var share)) value *= share + 1f;
        return value * finalBaseStatScalar;
    }

    /// <summary>
    /// Each point of nature allows 30 potential, and 1.3 more for each rank above 60. A nature of
    /// 400 in total allows 12000 up to rank 60 and 12000 + 5200 = 17200 at rank 70. A fraction is
    /// cut off.
    /// </summary>
    public long CurrentMaxPotential(int playerRank)
    {
        var nature = Record.WillPower + Record.Intelligence + Record.Strength + Record.Vitality;
        long ranksAbove60 = Math.Max(0, playerRank - 60);
        return (long)((float)(nature * ranksAbove60) * 1.3f + (float)(nature * 30));
    }

    /// <summary>
    /// An SSR character starts at 0.5 and gains 0.5 a step; others start at 0 and gain 0.1.
    /// </summary>
    public float AwakeningScalar() => Record.Rarity == MonsterRarity.SSR ? 0.5f * (Awakening + 1) : 0.1f * Awakening;

    public float CalculateDerivedStatAdditions(IBattleStatPresetProvider provider, BattleStats stat)
    {
        var value = 0f;
        if (PostCard != null) value += PostCard.CalculateDerivedStatAddition(provider, stat);
        if (MainAccessory != null) value += MainAccessory.CalculateDerivedStatAddition(provider, stat);
        foreach (var accessory in SubAccessories ?? [])
        {
            if (accessory != null) value += accessory.CalculateDerivedStatAddition(provider, stat);
        }

        foreach (var spirit in Spirit ?? [])
        {
            if (spirit != null) value += spirit.CalculateDerivedStatAddition(provider, stat);
        }

        return value;
    }

    /// <summary>
    /// Counts the sets anew on each call; the loop over the derived stats uses the private overload
    /// with a count it already has.
    /// </summary>
    public float CalculateDerivedStatScalar(IBattleStatPresetProvider provider, BattleStats stat) =>
        CalculateDerivedStatScalar(provider, stat, CountWornSets(provider));

    /// <summary>
    /// The parts are added up, not multiplied: level 100 and two limit breaks give 0.5 + 1 + 0.32 =
    /// 1.82, and an SSR character without awakening gets 0.5 more, 2.32 in all.
    /// </summary>
    public float CalculateCharacterDerivedStatScalars(
        BattleStats stat,
        int level,
        Dictionary<BattleStats, float>? percentBuffs,
        float campusStatBonus)
    {
        var trained = level * 0.005f + 1f + LimitBreak * 0.16f;
        var scalar = AwakeningScalar() + trained + campusStatBonus;
        if (percentBuffs != null && percentBuffs.TryGetValue(stat, out var share)) scalar += share;
        return scalar;
    }

    public Dictionary<BattleStats, long> GemStats(IBattleStatPresetProvider provider)
    {
        var stats = new Dictionary<BattleStats, long>();
        PostCard?.AddGemStats(provider, stats);
        MainAccessory?.AddGemStats(provider, stats);
        foreach (var accessory in SubAccessories ?? []) accessory?.AddGemStats(provider, stats);
        return stats;
    }

    /// <summary>
    /// The 1 keeps the stat itself; the shares of pieces, spirits and sets are added to it, so 0.1
    /// and 0.2 give 1.3.
    /// </summary>
    private float CalculateDerivedStatScalar(IBattleStatPresetProvider provider, BattleStats stat, Dictionary<string, int> sets)
    {
        var scalar = 1f;
        if (PostCard != null) scalar = PostCard.CalculateDerivedStatScalar(provider, this, stat) + 1f;
        if (MainAccessory != null) scalar += MainAccessory.CalculateDerivedStatScalar(stat);
        foreach (var accessory in SubAccessories ?? [])
        {
            if (accessory != null) scalar += accessory.CalculateDerivedStatScalar(stat);
        }

        foreach (var spirit in Spirit ?? [])
        {
            if (spirit != null) scalar += spirit.CalculateDerivedStatScalar(provider, stat);
        }

        return scalar + provider.GetSetScalar(sets, stat);
    }

    /// <summary>Pieces worn of each set. The map is reused, so it is good until the next call on this thread.</summary>
    private Dictionary<string, int> CountWornSets(IBattleStatPresetProvider provider)
    {
        var sets = wornSets ??= [];
        sets.Clear();
        Count(PostCard);
        Count(MainAccessory);
        foreach (var accessory in SubAccessories ?? []) Count(accessory);
        return sets;

        void Count(CommonEquipable? item)
        {
            var set = item?.GetSetName(provider);
            // An empty slot and a piece without a set both end here uncounted.
            if (!string.IsNullOrEmpty(set)) sets.DictionaryAdd(set, 1);
        }
    }

    /// <summary>
    /// Any fraction counts as a full unit: 3357.5 becomes 3358.
    /// </summary>
    private static long RoundUp(float value) => (long)MathF.Ceiling(value);
}
