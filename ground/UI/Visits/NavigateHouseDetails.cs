using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A house's row leads to its page, the player's own to the one with more on it.</summary>
public static class HouseVisit
{
    private const string Own = "HouseDetails";
    private const string Others = "OtherPlayerHouseDetails";

    public static void Show(string? gid, HouseMembership house, IPopupFactory popups)
    {
        if (string.IsNullOrEmpty(gid))
            return;
        if (gid == house.Gid)
            popups.ShowPopupOnTopByAddressAsync(Own).Forget();
        else
            popups.ShowPopupOnTopByAddressAsync(Others, gid).Forget();
    }
}
