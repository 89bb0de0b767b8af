using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Recipes lie about on floors of the tower.</summary>
[GameService]
public sealed class RecipeFinder(TowerService tower, IPopupFactory popups) : IItemFinder
{
    public async Task<Action?> FindAsync(PackageItemData item) =>
        item.CollectionName != InventoryCategory.Recipes ? null
            : await tower.GetInvestigationFloorForRecipe(item) is { } floor ? () => popups.ShowPopupOnTopAsync<InvestigationSettingsView>(floor).Forget()
            : () => popups.ShowWarningPopupOnTopAsync("UI/InvestigationLockedWarningTitle", "UI/InvestigationLockedWarningMessage").Forget();
}
