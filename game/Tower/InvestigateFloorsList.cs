using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Floors of the tower to investigate. Whoever has no try left is led to more of them first.</summary>
[DefaultListElement(typeof(InvestigateFloorElement))]
public sealed class InvestigateFloorsDetailsListContentProviderAsync : ListContentProviderAsync<InvestigateFloorDetails>
{
    /// <summary>The tower is a feature of its own.</summary>
    private const string SettingsRoute = "InvestigationSettings";

    private IPopupFactory popupFactory = null!;
    private IInventoryProvider inventory = null!;
    private Refills? refills;

    [Inject]
    public void Initalize(IPopupFactory popups, IInventoryProvider inventoryProvider, Refills playersRefills) => (popupFactory, inventory, refills) = (popups, inventoryProvider, playersRefills);

    public void ShowSettings(InvestigateFloorDetails floor)
    {
        var isFree = refills?.Amounts.GetValueOrDefault(RefillableCurrency.ConquestInvestigate) >= 1;
        if (!isFree && inventory.GetAmount(InventoryCategory.Tickets, Tables.MAIN_TOWER_INVESTIGATE_TICKET_NAME) == 0)
            popupFactory.ShowPopupOnTopByAddressAsync("RefillInvestigations").Forget();
        else if (popupFactory.TryGetPopupSettingByRoute(SettingsRoute, out _))
            popupFactory.ShowPopupOnTopByAddressAsync(SettingsRoute, floor).Forget();
    }
}

public sealed class InvestigateFloorElement : ListElementT<InvestigateFloorDetails>
{
    [Authored] private ScrollViewBase? itemsScrollRect;

    [Wired]
    public void ShowSettings()
    {
        if (Item is not null)
            (ContentProvider as InvestigateFloorsDetailsListContentProviderAsync)?.ShowSettings(Item);
    }

    protected override void HandleAfterItemChanged(InvestigateFloorDetails? old, InvestigateFloorDetails? value)
    {
        if (itemsScrollRect != null)
            itemsScrollRect.SetHorizontalNormalizedPosition(0);
    }
}
