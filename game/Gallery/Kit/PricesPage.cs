/*
 * Shows one price line for each way of paying. The page opens the template with PricesPageView,
 * whose model builds the lines against the player's inventory, and PricesPageList draws each line
 * with a PricesPageCell.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Prices that explain what they ask for.</summary>
[Gallery("Prices", "Game")]
public sealed class PricesPage() : SamplePage("Gallery/Kit/Prices", typeof(PricesPageView));

public sealed class PricesPageModel(IInventoryProvider inventory) : VisualViewModelBase
{
    /// <summary>
    /// Built once with the model. Most entries are a single cost made by its own factory; LinesOf
    /// instead splits a mixed package, here gems and fish, into lines that are spread into the same
    /// list.
    /// </summary>
    public ListModel<CurrencyCost> Prices { get; } = new(
    [
        CurrencyCost.Gold(12_000, inventory),
        CurrencyCost.FStones(300, inventory),
        CurrencyCost.ImproveItems(new Dictionary<ImproveItemName, int> { [ImproveItemName.ExpSeed] = 8 }, inventory, ImproveItemName.ExpSeed),
        CurrencyCost.Tickets(new Dictionary<string, int> { ["HammerRingSSR"] = 1 }, inventory, "HammerRingSSR"),
        CurrencyCost.Recipes(new Dictionary<string, int> { ["RecipeRing75"] = 1 }, inventory, "RecipeRing75"),
        CurrencyCost.MaestroBrushToken(new Dictionary<string, int> { ["PCWesLastLamp"] = 5 }, inventory, "PCWesLastLamp", total: true),
        .. CurrencyCost.LinesOf(new() { Gems = new() { ["GemEmber3"] = 2 },
            Others = new() { [Belonging.Fish.Category] = new() { ["GuildfishMoonfish"] = 1 } } }, inventory),
    ]);
}

public sealed class PricesPageView : UICanvasView<PricesPageModel>, IOnlyWay
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

public sealed class PricesPageCell : ListElementT<CurrencyCost>;

/// <summary>
/// Ties the list to its cell type; a new cell class has to be named here to be used.
/// </summary>
[DefaultListElement(typeof(PricesPageCell))]
public sealed class PricesPageList : ListModelContentProvider<CurrencyCost>;
