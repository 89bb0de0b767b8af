using Brindle.Battle;

namespace Duskmere;

public static partial class Tables
{
    /// <summary>The level that the experience reaches, counted from 1, unless a level above 0 overrides it.</summary>
    public static int Level(long xp, long[] table, int levelOverride = 0) => levelOverride > 0 ? levelOverride : LastReached(xp, table) + 1;

    public static int HeroLevel(long xp) => Level(xp, XPForHeroLevel);

    public static int CharLevel(long xp, int levelOverride = 0) => Level(xp, XPForCharLevel, levelOverride);

    public static int SpiritLevel(long xp, SpiritRarity rarity) => Level(xp, XPForSpiritLevel[(int)rarity]);

    public static int GuildLevel(long xp) => Level(xp, XPForGuildLevel);

    /// <summary>Counted from 0, unlike all others.</summary>
    public static int AffinityLevel(long affinity) => LastReached(affinity, AffinityForLevel);

    /// <summary>Experience at which the level begins; past the table, that of the last level.</summary>
    public static long XpAtLevel(int level, long[] table) =>
        level < 1 ? throw BadLevel(level) : table[Math.Min(level, table.Length) - 1];

    /// <summary>Experience somewhere between two levels.</summary>
    public static long XpAtLevel(float level, long[] table)
    {
        var whole = (int)level;
        var start = XpAtLevel(whole, table);
        var next = XpAtLevel(whole + 1, table);
        return (long)((level - whole) * (next - start) + start);
    }

    public static long HeroXpAtLevel(int level) => XpAtLevel(level, XPForHeroLevel);

    public static long HeroXpAtLevel(float level) => XpAtLevel(level, XPForHeroLevel);

    public static int CharXpAtLevel(int level) => (int)XpAtLevel(level, XPForCharLevel);

    public static long CharXpAtLevel(float level) => XpAtLevel(level, XPForCharLevel);

    public static long GuildXpForLevel(int level) => XpAtLevel(level, XPForGuildLevel);

    public static long GetXPForSpiritLevel(int level, SpiritRarity rarity) => XPForSpiritLevel[(int)rarity][level - 1];

    public static long AffinityXpAtLevel(int level) =>
        level < 0 ? throw BadLevel(level) : AffinityForLevel[Math.Min(level, MaxAffinityLevel)];

    /// <summary>Experience missing for the next level; 0 or less at the highest.</summary>
    public static long XpTillLevel(long xp, long[] table) => XpAtLevel(Level(xp, table) + 1, table) - xp;

    public static long HeroXpTillLevel(long xp) => XpTillLevel(xp, XPForHeroLevel);

    public static long CharTillLevel(long xp) => XpTillLevel(xp, XPForCharLevel);

    public static long XpToNextGuildLevel(long xp) => XpTillLevel(xp, XPForGuildLevel);

    public static long AffinityTillLevel(long affinity) => AffinityXpAtLevel(AffinityLevel(affinity) + 1) - affinity;

    /// <summary>Index of the last entry that isn't above the value, at least 0.</summary>
    private static int LastReached(long value, long[] table)
    {
        var index = Array.BinarySearch(table, value);
        return index >= 0 ? index : Math.Max(~index - 1, 0);
    }

    private static ArgumentException BadLevel(int level) => new("Bad level asked for:" + level);
}
