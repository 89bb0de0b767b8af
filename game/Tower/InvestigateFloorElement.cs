using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lists floors to investigate. A player without any investigations left is offered more first.</summary>
[DefaultListElement(typeof(InvestigateFloorElement))]
public sealed class InvestigateFloorsDetailsListContentProviderAsync : ListContentProviderAsync<InvestigateFloorDetails>
{
    [Inject] private IPopupFactory popups = null!;
    [Inject] private TowerService tower = null!;

    public void ShowSettings(InvestigateFloorDetails floor)
    {
        if (tower.FreeRuns + tower.Tickets > 0)
            InvestigationSettingsView.Show(popups, floor);
        else
            RefillDailyInvestigationView.Show(popups);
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
