/*
 * Shows a spirit's rarity as an icon and a row of stars. The rarity's number is the index into two
 * parallel tables, one of icons and one of star counts, and Activate switches the star objects to
 * match.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A spirit's rarity: its letters and as many stars as it deserves.</summary>
public sealed class SpiritRarityEvent : BoundWidget<SpiritRarity>
{
    [Authored] private PropertyBindingReference<SpiritRarity> m_Rarity = new();
    [Authored] private SpiritRarityAsset m_RarityAssets = null!;
    [Authored] private Image? m_Icon;
    [Authored] private SceneObject?[] m_Stars = [];

    public SpiritRarityAsset RarityAssets { get => m_RarityAssets; set => m_RarityAssets = value; }

    protected override PropertyBindingReference<SpiritRarity> Reference => m_Rarity;

    public Sprite? GetIcon(SpiritRarity rarity) => m_RarityAssets.RarityIcons.AtOrLast((int)rarity);

    /// <summary>
    /// An empty table gives 0, which turns the stars off.
    /// </summary>
    public int GetStars(SpiritRarity rarity) => m_RarityAssets.StarCount.AtOrLast((int)rarity);

    public void Activate(int stars)
    {
        for (var i = 0; i < m_Stars.Length; i++)
        {
            // Switches stars off as well as on, since the former value may have had more: 3 lights
            // indices 0 to 2.
            if (m_Stars[i] is { IsDestroyed: false } star)
                star.SetActive(i < stars);
        }
    }

    protected override void OnValue(SpiritRarity value)
    {
        if (m_Icon != null)
            m_Icon.Show(GetIcon(value), hidesWithout: true);
        Activate(GetStars(value));
    }
}
