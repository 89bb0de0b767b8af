using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leads to a recipe: to the floor of the tower that can give it.</summary>
[GameService]
public sealed class RecipeFinder(TowerService tower, IPopupFactory popups) : IItemFinder
{
    public async Task<Action?> FindAsync(PackageItemData item) =>
        item.CollectionName != InventoryCategory.Recipes ? null
            : await tower.GetInvestigationFloorForRecipe(item) is { } floor ? () => popups.ShowPopupOnTopAsync<InvestigationSettingsView>(floor).Forget()
            : () => popups.ShowWarningPopupOnTopAsync("UI/InvestigationLockedWarningTitle", "UI/InvestigationLockedWarningMessage").Forget();
}
