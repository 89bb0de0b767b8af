/*
 * Compares the pressed id with the player's own: a match navigates to the team route, and any
 * other id opens the person popup on top, with the id as its user object.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where a press on somebody's portrait leads.</summary>
public static class PlayerPages
{
    private const string Own = "TeamManagement";

    public static async Task ShowAsync(string uid, PlayerDataService player, IPopupFactory popups, PopupNavigation navigation)
    {
        if (uid == player.Uid)
            navigation.Navigate(Own);
        else
            await popups.ShowPopupOnTopAsync<PersonView>(uid);
    }
}
