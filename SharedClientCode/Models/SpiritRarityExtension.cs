namespace Brindle.Battle;

public static class SpiritRarityExtension
{
    /// <summary>What a spirit is worth when it is merged into another.</summary>
    public static int GetMergeXp(this SpiritRarity rarity) => rarity switch
    {
        SpiritRarity.R1 => 30,
        SpiritRarity.R2 => 100,
        SpiritRarity.R3 or SpiritRarity.R4 => 300,
        >= SpiritRarity.R5 and <= SpiritRarity.R7 => 600,
        >= SpiritRarity.R8 and <= SpiritRarity.R11 => 1200,
        SpiritRarity.R12 => 1500,
        _ => throw new ArgumentOutOfRangeException(null, "Unknown spirit rarity:"),
    };
}
