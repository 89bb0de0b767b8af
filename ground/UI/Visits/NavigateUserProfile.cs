using Brindle;

namespace Nightlore;

/// <summary>Where a press on somebody's portrait or name leads.</summary>
public static class PlayerPages
{
    private const string Own = "Profile";
    private const string Others = "OtherPlayerProfile";

    public static async Task ShowAsync(string? uid, PlayerProfile player, IPopupFactory popups)
    {
        if (NavigatePlayerPlatoons.IsHidden(uid))
            await popups.ShowWarningPopupOnTopForKeyAsync("ProfileHidden");
        else if (uid == player.Uid)
            await popups.ShowPopupOnTopByAddressAsync(Own);
        else
            await popups.ShowPopupOnTopByAddressAsync(Others, uid);
    }
}
