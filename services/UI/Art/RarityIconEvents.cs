/*
 * Three widgets that show a bound value as a small picture on the Image beside them: letters for
 * two kinds of rarity, a badge for a place. Each turns its value into an index for AtOrLast and
 * passes the sprite to Show. They differ in the table, the index and whether a missing sprite
 * disables the image.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The letters of a character's or postcard's rarity.</summary>
public sealed class ModelMonsterRarityIconEvent : BoundWidget<MonsterRarity>
{
    [Authored] private PropertyBindingReference<MonsterRarity> m_Rarity = new();
    [Authored] private ModelRarityAssets m_Icons = null!;

    public ModelRarityAssets Icons { get => m_Icons; set => m_Icons = value; }

    protected override PropertyBindingReference<MonsterRarity> Reference => m_Rarity;

    public Sprite? GetIconForRarityEnum(MonsterRarity rarity) => m_Icons.MonsterRarityIcons.AtOrLast((int)rarity);

    /// <summary>
    /// Leaves Enabled alone, so a missing sprite doesn't disable the image.
    /// </summary>
    protected override void OnValue(MonsterRarity value) => GetComponent<Image>()?.Show(GetIconForRarityEnum(value), hidesWithout: false);
}

/// <summary>The letters of an accessory's rarity.</summary>
public sealed class ModelAccessoryRarityIconEvent : BoundWidget<AccessoryRarity>
{
    [Authored] private PropertyBindingReference<AccessoryRarity> m_Rarity = new();
    [Authored] private ModelRarityAssets m_Icons = null!;
    [Authored] private bool m_DoNotHideIfNull;

    public ModelRarityAssets Icons { get => m_Icons; set => m_Icons = value; }

    protected override PropertyBindingReference<AccessoryRarity> Reference => m_Rarity;

    /// <summary>
    /// Indexed by the enum's number as it is, unlike Backgrounds in the same asset, which counts
    /// down from SSR.
    /// </summary>
    public Sprite? GetIconForRarityEnum(AccessoryRarity rarity) => m_Icons.AccessoryRarityIcons.AtOrLast((int)rarity);

    protected override void OnValue(AccessoryRarity value) => GetComponent<Image>()?.Show(GetIconForRarityEnum(value), !m_DoNotHideIfNull);
}

/// <summary>The badge of a place, counted from 1. Places without a badge of their own get the last one.</summary>
public sealed class RankingBadgeEvent : BoundWidget<int>
{
    [Authored] private PropertyBindingReference<int> m_Rank = new();
    [Authored] private RankingAssets m_RankAssets = null!;
    [Authored] private bool m_DoNotHideIfNull;

    protected override PropertyBindingReference<int> Reference => m_Rank;

    /// <summary>
    /// Rank 1 takes Badge[0]. With 4 badges, rank 9 takes Badge[3], and so does rank 0, whose index
    /// is -1.
    /// </summary>
    public Sprite? GetIconForRank(int rank) => m_RankAssets.Badge.AtOrLast(rank - 1);

    protected override void OnValue(int value) => GetComponent<Image>()?.Show(GetIconForRank(value), !m_DoNotHideIfNull);
}
