/*
 * Counts presses and shows a tooltip at every clickInterval-th one, then starts counting again.
 * The presses come from the button's event, added in OnStarted, or from an event wired to OnClick.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows a hint that a button can be held, to a player who taps it again and again.</summary>
public sealed class HoldTooltipOnButtonClick : Component
{
    [Authored] private Button? button;
    [Authored] private int clickInterval = 2;
    [Authored] private string holdMessageKey = "";
    [Authored] private float tooltipTimeToLive = 1;
    /// <summary>
    /// With this on, wiring the same button to OnClick as well would count each press twice.
    /// </summary>
    [Authored] private bool autoAddListenerOnStart = true;
    [Authored] private RectTransform? overrideToolTipPosition;
    private int currentClickCount;

    public ITooltipFactory? popupFactory { get; set; }

    [Inject]
    public void Construct(IPopupFactory factory) => popupFactory = factory;

    [Wired]
    public void OnClick()
    {
        // With an interval of 2, the first press gives 1 and returns; the second gives 2, resets
        // the count and shows the hint. An interval of 1 or less shows it at each press.
        if (++currentClickCount < clickInterval)
            return;
        currentClickCount = 0;
        var tooltip = popupFactory!.InstantiateTooltip();
        tooltip.AddText(holdMessageKey);
        tooltip.ShowAsChild(overrideToolTipPosition != null ? overrideToolTipPosition : SceneObject.Rect);
        tooltip.StartDestroyTimer(tooltipTimeToLive);
    }

    [Wired]
    public void ResetClickCount() => currentClickCount = 0;

    protected override void OnStarted()
    {
        if (button != null && autoAddListenerOnStart)
            button.OnClick.AddListener(OnClick);
    }
}
