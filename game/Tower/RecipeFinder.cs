using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leads to a recipe: to the floor of the tower that can give it.</summary>
[GameService]
public sealed class RecipeFinder(TowerService tower, IPopupFactory popups) : IItemFinder
{
    public async Task<Action?> FindAsync(PackageItemData item)
    {
        if (item is not { CollectionName: InventoryCategory.Recipes, ItemName: { } recipe })
            return null;
        if (await tower.GetInvestigationFloorForRecipe(item) is { } floor)
            return () => popups.ShowPopupOnTopAsync<InvestigationSettingsView>(floor).Forget();
        // The tower never has those for postcards of light and dark.
        var warning = Tables.GetRecipeType(recipe) is "RecipeLight" or "RecipeDark" ? "UI/RecipeSoldWarning" : "UI/InvestigationLockedWarning";
        return () => popups.ShowWarningPopupOnTopAsync(warning + "Title", warning + "Message").Forget();
    }
}
