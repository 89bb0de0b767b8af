using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Follows the price that a widget shows, and explains on a press what is asked for.</summary>
public sealed class CurrencyCostEvent : BoundWidget<CurrencyCost>
{
    [Authored] private PropertyBindingReference<CurrencyCost> m_BindCurrencyCost = new();
    private IPopupFactory? popupFactory;
    private CurrencyCost? currencyCost;

    protected override PropertyBindingReference<CurrencyCost> Reference => m_BindCurrencyCost;

    [Inject]
    public void Constructor(IPopupFactory factory) => popupFactory = factory;

    [Wired]
    public void ShowInfo()
    {
        if (popupFactory is not null)
            currencyCost?.ShowInfo(popupFactory);
    }

    /// <summary>Shows the places where the currency can be had.</summary>
    [Wired]
    public void ShowPlaces()
    {
        if (popupFactory is not null)
            currencyCost?.ShowPlaces(popupFactory);
    }

    /// <summary>While the next price is being worked out, the last one still explains itself.</summary>
    protected override void OnValue(CurrencyCost? value) => currencyCost = value ?? currencyCost;
}
