using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A house's row leads to its page, the player's own to the one with more on it.</summary>
public static class HouseVisit
{
    public static void Show(string? gid, PlayerDataService player, IPopupFactory popups)
    {
        if (string.IsNullOrEmpty(gid))
            return;
        if (gid == player.Gid)
            popups.ShowPopupOnTopAsync<HouseDetailsView>().Forget();
        else
            popups.ShowPopupOnTopAsync<OtherPlayerHouseDetailsView>(gid).Forget();
    }
}
