/*
 * Runs a small shop and creates the popups for the page's tooltips. Buy makes one sale per call,
 * so the quickening while the button is held comes from its caller. Show then writes both numbers
 * and disables the button once the money doesn't cover another candle.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Sells candles until the money is gone: one for a tap, and more and more quickly while the button is held.</summary>
public sealed class HoldButtonPageView : Component, ITooltipFactory
{
    private const int Price = 20;

    [Authored] private Label money = null!;
    [Authored] private Label candles = null!;
    [Authored] private Label told = null!;
    [Authored] private Button buy = null!;
    [Authored] private int left = 1000;
    private int bought;

    public UICanvasTooltip InstantiateTooltip() =>
        ObjectCopier.Copy(Host.Part<TemplateLibrary>().Get("Shell/Tooltip"), Transform).GetComponent<UICanvasTooltip>()!;

    [Wired]
    public void Buy()
    {
        // A call without enough money changes nothing, so left can't fall below zero. The default
        // of 1000 pays for 50 candles.
        if (left < Price)
            return;
        (left, bought) = (left - Price, bought + 1);
        Show();
    }

    [Wired]
    public void Tell(string what) => told.Text = what;

    protected override void OnCreated()
    {
        // Both kinds of tooltip get their popup from InstantiateTooltip, through this view.
        foreach (var tooltip in GetComponentsInChildren<HoldTooltipOnButtonClick>())
            tooltip.popupFactory = this;
        foreach (var tooltip in GetComponentsInChildren<TooltipMultiTextProvider>())
            tooltip.popupFactory = this;
        Show();
    }

    private void Show()
    {
        money.Text = left.ToString();
        candles.Text = bought.ToString();
        buy.Interactable = left >= Price;
    }
}
