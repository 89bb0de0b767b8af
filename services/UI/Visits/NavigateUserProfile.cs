using Brindle;

namespace Nightlore;

/// <summary>Opens the profile of a player whose portrait or name was pressed.</summary>
public static class NavigateUserProfile
{
    private const string Own = "Profile";
    private const string Others = "OtherPlayerProfile";

    public static async Task NavigateAsync(string? uid, PlayerProfile player, IPopupFactory popups)
    {
        if (NavigatePlayerPlatoons.IsHidden(uid))
            await popups.ShowWarningPopupOnTopForKeyAsync("ProfileHidden");
        else if (uid == player.Uid)
            await popups.ShowPopupOnTopByAddressAsync(Own);
        else
            await popups.ShowPopupOnTopByAddressAsync(Others, uid);
    }
}
