namespace Nightlore;

/// <summary>Finds out which guests are new to the player, who owns all of them by the time they are shown.</summary>
public static class NewGuests
{
    public static bool IsNew(IReadOnlyList<string> won, int index, INLInventoryProvider inventory)
    {
        var name = won[index];
        return !won.Take(index).Contains(name)
            && inventory.GetAmount(InventoryOwnershipKey.CreateMobOrPostCard(name, true, true)) is > 0 and var held && held <= won.Count(x => x == name);
    }
}
