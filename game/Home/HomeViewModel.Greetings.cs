using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What greets the player at home. It comes once home is there, one thing after the other, and only while nothing else is open.</summary>
public sealed partial class HomeViewModel
{
    private const string NotificationPromptPreference = "NotificationPromptInitial";

    /// <summary>Somebody's first evening is full enough.</summary>
    private const long QuietSeconds = 16 * 3600;

    private List<BannerDetails>? banners;
    private bool isGreeting;

    private void UpdateBanners(BannersResponse response)
    {
        banners = [.. (response.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventoryProvider))];
        Greet();
    }

    /// <summary>Called again each time the player comes back, so each greeting leads to the next.</summary>
    private void Greet() => GreetAsync().Forget();

    private async Task GreetAsync()
    {
        if (isGreeting || IsViewBackgrounded || !playerDataService.IsInitialTutorialDone || playerDataService.LoginPayout is not null
            || playerDataService.User is not { } user || CommonUtils.UnixTimeSeconds() < user.Created + QuietSeconds)
            return;
        isGreeting = true;
        try
        {
            var preferences = Host.Current.Part<Preferences>();
            if (!preferences.HasKey(NotificationPromptPreference))
            {
                preferences.SetInt(NotificationPromptPreference, 1);
                if (!device.NotificationsOn)
                    await popupFactory.ShowPopupOnTopAsync<NotificationsPromptView>();
            }
            else if (greetings.IsAnythingDue(banners, Seasons))
            {
                await popupFactory.ShowPopupOnTopAsync<LoginPopupsView>(banners, Seasons);
            }
            else if (playerDataService.HasReviewMoment)
            {
                await playerDataService.ShowReviewPrompt();
            }
        }
        finally
        {
            isGreeting = false;
        }
    }
}
