/*
 * Dresses a thumbnail by rarity: OnValue sets a ground, a frame and, for postcards, a second
 * frame, each on an Image that may be absent. The rarity's number is the index into the shared
 * tables, so these must follow the enum's order. Whether it is a postcard or square comes from the
 * authored flags, not from the bound value.
 */
using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Ground and frames around the thumbnail of a character or postcard.</summary>
public sealed class MonsterRarityThumbnailEvent : BoundWidget<MonsterRarity>
{
    [Authored] private PropertyBindingReference<MonsterRarity> m_Rarity = new();
    [Authored] private ModelRarityAssets m_RarityAssets = null!;
    [Authored] private Image? m_Background;
    [Authored] private Image? m_Frame;
    [Authored] private Image? m_SecondaryFrame;
    [Authored] private bool m_IsPostcard;
    [Authored] private bool m_IsSquare;

    public ModelRarityAssets RarityAssets { get => m_RarityAssets; set => m_RarityAssets = value; }

    protected override PropertyBindingReference<MonsterRarity> Reference => m_Rarity;

    public Sprite? GetBackground(MonsterRarity rarity) => m_RarityAssets.MonsterRarityThumbnailBackgrounds.AtOrLast((int)rarity);

    public Sprite? GetFrame(MonsterRarity rarity)
    {
        var frames = (m_IsPostcard, m_IsSquare) switch
        {
            (false, false) => m_RarityAssets.MonsterRectangularFrame,
            (false, true) => m_RarityAssets.MonsterSquareFrame,
            (true, false) => m_RarityAssets.PostCardRectangularFrame,
            (true, true) => m_RarityAssets.PostCardSquareFrame,
        };
        // With 4 frames, number 5 takes frames[3]; an empty table gives null, which clears the
        // frame's sprite.
        return frames.AtOrLast((int)rarity);
    }

    public Sprite? GetSecondaryFrame(MonsterRarity rarity) => m_RarityAssets.PostCardRectangularOuterFrame.AtOrLast((int)rarity);

    protected override void OnValue(MonsterRarity value)
    {
        if (m_Background != null)
            m_Background.Sprite = GetBackground(value);
        if (m_Frame != null)
            m_Frame.Sprite = GetFrame(value);
        // Without m_IsPostcard a second frame keeps the sprite it has, even when one is assigned.
        if (m_IsPostcard && m_SecondaryFrame != null)
            m_SecondaryFrame.Sprite = GetSecondaryFrame(value);
    }
}
