/*
 * Keeps a reference to the one tooltip it has created and makes a new one only when that is gone.
 * All keys are handed to the tooltip, which picks one of them when it is shown.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows one of several texts at an element; a repeated call while it is shown changes nothing.</summary>
public sealed class TooltipMultiTextProvider : Component
{
    [Authored] private string[] m_Tooltips = [];
    [Authored] private bool m_DestroyAfterDelay = true;
    [Authored] private float m_DelayAndDestroy = 3;
    private UICanvasTooltip? tooltip;

    public ITooltipFactory? popupFactory { get; set; }

    [Inject]
    public void Construct(IPopupFactory factory) => popupFactory = factory;

    [Wired]
    public void Show() => ShowTooltip(SceneObject.Rect);

    public UICanvasTooltip ShowTooltip(RectTransform parent, Vector2 offset = default)
    {
        // The tooltip already shown is returned as it is; the parent and offset of this call are
        // ignored.
        if (tooltip != null)
            return tooltip;
        tooltip = popupFactory!.InstantiateTooltip();
        // Texts have to be added before ShowAsChild, which makes the choice.
        foreach (var key in m_Tooltips)
            tooltip.AddText(key);
        tooltip.ShowAsChild(parent, offset);
        if (m_DestroyAfterDelay)
            tooltip.StartDestroyTimer(m_DelayAndDestroy);
        return tooltip;
    }

    [Wired]
    public void FadeAndDestroyTooltip()
    {
        if (tooltip != null)
            tooltip.FadeAndDestory();
        // Cleared at once, so a Show during the fade-out creates a new tooltip.
        tooltip = null;
    }
}
