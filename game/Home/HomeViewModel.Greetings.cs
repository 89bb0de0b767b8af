using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Popups that greet the player at home. They open before the screen takes its first press, or wait for the next return.</summary>
public sealed partial class HomeViewModel
{
    private const string NotificationPromptPreference = "NotificationPromptInitial";

    private List<BannerDetails>? banners;

    private void UpdateBanners(BannersResponse response) =>
        banners = [.. (response.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventoryProvider))];

    /// <summary>Called each time the player comes home.</summary>
    private async Task GreetAsync()
    {
        if (IsViewBackgrounded || !variables.IsInitialTutorialDone || loginNews.LoginPayout is not null || player.User is null)
            return;
        // A popup that opened later could catch a press that was meant for home.
        var isArriving = input.Blocks.Count > 0 && !input.HasBlock(nameof(GreetAsync));
        if (!isArriving)
            return;
        using var pause = input.Block(nameof(GreetAsync));
        // A player who only passes through is on another screen by then.
        await Wait.Until(() => IsViewBackgrounded || !IsViewActive || input.Blocks.Count == 1);
        if (IsViewBackgrounded || !IsViewActive)
            return;
        var preferences = Host.Current.Part<Preferences>();
        if (!preferences.HasKey(NotificationPromptPreference))
        {
            if (device.NotificationsOn)
                return;
            preferences.SetInt(NotificationPromptPreference, 1);
            await popupFactory.ShowPopupOnTopAsync<NotificationsPromptView>();
        }
        else if (greetings.IsAnythingDue(banners, Seasons))
        {
            await popupFactory.ShowPopupOnTopAsync<LoginPopupsView>(false, true);
        }
    }
}
