/*
 * Fills the popup that explains one thing: how many the player owns, and how to get more.
 * Initialize runs on opening and again from OnReturned, and each time reads the amounts and places
 * anew. Two sources feed the button: a direct way from a finder, and the catalogue's list of
 * locations. The finders are asked asynchronously, so the button can change after the popup is
 * shown; GoToFindItem prefers the direct way.
 */
using Brindle;
using Brindle.Battle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Explains a thing and leads to the places where it can be had.</summary>
public sealed partial class ItemInfoSimpleViewModel(
    IInventoryProvider inventory, IModelContainerProviderEnumerable<ItemLocations> places, IPopupFactory popupFactory, IEnumerable<IItemFinder> finders,
    IEnumerable<IPassingPlaces> passing, SoughtThing search,
    IEnumerable<IItemAmount> amounts, ILocalization localization, PopupNavigation navigation) : ItemInfoViewModel(inventory)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowLocationShortcut), nameof(FindKey))] private List<ItemLocation> locations = [];

    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowLocationShortcut), nameof(FindKey))] private Action? wayThere;

    /// <summary>The header adds up both kinds of stones.</summary>
    [ObservableProperty] private bool isCountedTogether;
    [ObservableProperty] private long moonstones;
    [ObservableProperty] private long sunstones;

    /// <summary>In place of a quantity, for what is counted in letters.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShowQuantityString))] private string quantityString = "";

    public bool ShowQuantityString => QuantityString.Length > 0;
    public bool ShowLocationShortcut => WayThere is not null || Locations.Count > 0;
    /// <summary>
    /// Three locations and no direct way give "FindItem", since a list opens; one location, or any
    /// direct way, gives "FindItemGo".
    /// </summary>
    public string FindKey => WayThere is null && Locations.Count > 1 ? "FindItem" : "FindItemGo";

    public override void Initialize(PackageItemData shown)
    {
        // Must come first: IsSpare, read below, looks at the Item that this call sets.
        base.Initialize(shown);
        (Moonstones, Sunstones) = (Inventory.GetAmount(InventoryCategory.Currencies, Constants.FSTONES),
            Inventory.GetAmount(InventoryCategory.Currencies, Constants.PSTONES));
        // The pattern covers all three names before && applies, so none of them is counted
        // together while the player has 0 sunstones.
        IsCountedTogether = shown.ItemName is Constants.TOTAL_STONES or Constants.FSTONES or Constants.PSTONES && Sunstones > 0;
        QuantityString = amounts.Select(x => x.Find(shown)).FirstOrDefault(static x => x is not null) is { } amount
            ? localization.GetLocalizedString("Owned", "UI", amount) ?? "" : "";
        Locations = IsSpare ? [] : places.Of(shown, popupFactory, passing);
        if (!IsSpare && popupFactory.FindTopPopup<IOnlyWay>() is null)
            FindWayAsync(shown).Forget();
    }

    /// <summary>Goes there at once, or asks where to when there are several places.</summary>
    public void GoToFindItem()
    {
        if (WayThere is { } go)
            go();
        else if (Locations.Count > 1)
            FindItemView.Show(Item!, popupFactory);
        else if (Locations.Count == 1)
        {
            // Noted before leaving, so that the screen at the other end can take the name.
            search.LookFor(Item);
            navigation.LeadAsync(Locations[0].Popup, [true]).Forget();
        }
    }

    private async Task FindWayAsync(PackageItemData shown)
    {
        // The order of the finders decides: once one has returned a way, ??= skips the await and
        // the rest aren't asked.
        foreach (var finder in finders)
            WayThere ??= await finder.FindAsync(shown);
    }
}
