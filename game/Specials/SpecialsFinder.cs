/*
 * Looks up an item's name in a fixed table, then returns an action that navigates to a listed
 * special, or null if none is open.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Leads to the special that sells a thing, if it is open tonight.</summary>
[GameService]
public sealed class SpecialsFinder(SpecialsService specials, PopupNavigation navigation) : IItemFinder
{
    private static readonly Dictionary<string, string[]> places = new()
    {
        ["Flower"] = ["WishingBell", "NightMarket"],
        ["AccGachaTicket"] = ["NightMarket"],
    };

    public async Task<Action?> FindAsync(PackageItemData item)
    {
        if (!places.TryGetValue(item.ItemName ?? "", out var names))
            return null;
        // Until the first list has loaded, every special would seem closed.
        var open = await specials.SpecialsAsync();
        // The table's order decides: with both open, Flower leads to WishingBell.
        return Array.Find(names, name => open.Exists(x => x.Name == name)) is { } there ? () => navigation.Navigate("Specials?" + there) : null;
    }
}
