using Duskmere;

namespace Nightlore;

/// <summary>Tells guests who come for the first time from their doubles. The player owns all of them by then.</summary>
public static class NewGuests
{
    public static bool IsNew(IReadOnlyList<string> won, int index, INLInventoryProvider inventory)
    {
        var name = won[index];
        return !won.Take(index).Contains(name)
            && inventory.GetAmount(InventoryOwnershipKey.CreateMobOrPostCard(name, true, true)) is > 0 and var held && held <= won.Count(x => x == name);
    }
}
