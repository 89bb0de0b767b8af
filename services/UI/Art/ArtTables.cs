using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ItemRarityBackground
{
    [Authored] public Sprite? Background;
    [Authored] public string Name = "";
}

/// <summary>For recipes from this level on.</summary>
public sealed class RecipeRarityBackground
{
    [Authored] public Sprite? Background;
    [Authored] public int level;
}

/// <summary>Icons and colours of spirits, in the order of <see cref="SpiritRarity"/>.</summary>
public sealed class SpiritRarityAsset : Component
{
    [Authored] public Sprite[] RarityIcons = [];
    [Authored] public int[] StarCount = [];
}

/// <summary>The first badge is the winner's.</summary>
public sealed class RankingAssets : Component
{
    [Authored] public Sprite[] Badge = [];
}

public static class ArtTable
{
    /// <summary>Whatever a table has no place for takes its last entry.</summary>
    public static T? AtOrLast<T>(this T[] table, int index) =>
        table.Length == 0 ? default : table[index >= 0 && index < table.Length ? index : ^1];

    public static void Show(this Image image, Sprite? picture, bool hidesWithout)
    {
        image.Sprite = picture;
        if (hidesWithout)
            image.Enabled = picture is not null;
    }
}
