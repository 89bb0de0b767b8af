using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What greets the player at home. It comes once home is there, one thing after the other, and only while nothing else is open.</summary>
public sealed partial class HomeViewModel
{
    private const string NotificationPromptPreference = "NotificationPromptInitial";

    private List<BannerDetails>? banners;
    private readonly CancellationTokenSource leaving = new();
    private bool isGreeting;

    /// <summary>After one greeting the player has the evening to themselves: closing it is the first return, and the next comes with the second.</summary>
    private int returnsInPeace;

    /// <summary>On the first evening they come behind the tour, once somebody has introduced one.</summary>
    public bool ShowsSpecials => !player.IsFirstEvening || specials.SelectMany(static x => x.Names).Any(introductions.HasMet);

    private IEnumerable<string> WhatMayBeNew =>
        [.. house.Gid is not null ? ["House"] : Array.Empty<string>(), .. unreadOfEvent is not null && Details is { } running ? [running.Name] : Array.Empty<string>(), .. IsArenaOpen ? ["Arena"] : Array.Empty<string>(), .. specials.SelectMany(static x => x.Names)];

    private bool IsKnown(string thing) => !player.IsFirstEvening || introductions.HasMet(thing);

    private async Task IntroduceAsync()
    {
        if (popupFactory.FindTopPopup<HomeCanvasView>() is not { } home)
            return;
        await introductions.IntroduceNextAsync(home, WhatMayBeNew, UpdateShortcuts);
        UpdateShortcuts();
        TellWayOn();
    }

    private void UpdateBanners(BannersResponse response)
    {
        banners = [.. (response.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventoryProvider))];
        Greet();
    }

    /// <summary>Called again each time the player comes back: one greeting for each time.</summary>
    private void Greet() => GreetAsync().Forget();

    private void LeaveInPeace() => returnsInPeace = 2;

    private async Task GreetAsync()
    {
        if (!variables.IsInitialTutorialDone)
            introductions.Rest();
        if (isGreeting || returnsInPeace > 0 || IsViewBackgrounded || !variables.IsInitialTutorialDone || loginNews.LoginPayout is not null || player.User is null)
            return;
        isGreeting = true;
        try
        {
            // Nothing may come up under a press that was meant for home. Whoever has gone on meanwhile is greeted on the way back.
            await Wait.Until(() => IsViewBackgrounded || Host.Current.Part<EventSystem>().IsStill, leaving.Token);
            if (IsViewBackgrounded)
                return;
            var preferences = Host.Current.Part<Preferences>();
            if (player.IsFirstEvening)
            {
                await IntroduceAsync();
            }
            else if (!preferences.HasKey(NotificationPromptPreference))
            {
                preferences.SetInt(NotificationPromptPreference, 1);
                if (!device.NotificationsOn)
                {
                    LeaveInPeace();
                    await popupFactory.ShowPopupOnTopAsync<NotificationsPromptView>();
                }
            }
            else if (greetings.IsAnythingDue(banners, Seasons))
            {
                LeaveInPeace();
                await popupFactory.ShowPopupOnTopAsync<LoginPopupsView>(banners, Seasons);
            }
            else if (reviews.HasMoment)
            {
                await reviews.ShowAsync();
            }
            else
            {
                await IntroduceAsync();
            }
        }
        finally
        {
            isGreeting = false;
        }
    }
}
