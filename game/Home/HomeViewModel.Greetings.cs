using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What greets the player at home. It comes together with the screen, before that takes the first press, or waits for the next return.</summary>
public sealed partial class HomeViewModel
{
    private const string NotificationPromptPreference = "NotificationPromptInitial";

    private List<BannerDetails>? banners;

    /// <summary>Whoever comes from there has just been told something.</summary>
    private bool isReadingNews;

    /// <summary>On the first evening they come behind the tour, once somebody has introduced one.</summary>
    public bool ShowsSpecials => !player.IsFirstEvening || specials.SelectMany(static x => x.Names).Any(introductions.HasMet);

    private IEnumerable<string> WhatMayBeNew =>
        [.. house.Gid is not null ? ["House"] : Array.Empty<string>(), .. unreadOfEvent is not null && Details is { } running ? [running.Name] : Array.Empty<string>(), .. IsArenaOpen ? ["Arena"] : Array.Empty<string>(), .. specials.SelectMany(static x => x.Names)];

    private bool IsKnown(string thing) => !player.IsFirstEvening || introductions.HasMet(thing);

    private async Task IntroduceAsync(IDisposable pause)
    {
        if (popupFactory.FindTopPopup<HomeCanvasView>() is not { } home)
            return;
        var telling = introductions.IntroduceNextAsync(home, WhatMayBeNew, () =>
        {
            peace.Begin();
            UpdateShortcuts();
        });
        // From then on a press still reaches what it was meant for.
        await Wait.Until(() => telling.IsCompleted || popupFactory.FindTopPopup<TutorialEventView>() is not null && input.Blocks.Count == 1);
        pause.Dispose();
        await telling;
        UpdateShortcuts();
        TellWayOn();
    }

    private void UpdateBanners(BannersResponse response) =>
        banners = [.. (response.Banners ?? []).Select(x => new BannerDetails(x, catalogue, inventoryProvider))];

    /// <summary>Called each time the player comes home.</summary>
    private async Task GreetAsync()
    {
        if (!variables.IsInitialTutorialDone)
            peace.Begin();
        if (IsViewBackgrounded || !variables.IsInitialTutorialDone || loginNews.LoginPayout is not null || player.User is null)
            return;
        // Nothing may come up under a press that was meant for home.
        var isArriving = input.Blocks.Count > 0 && !input.HasBlock(nameof(GreetAsync));
        var isAtPeace = !isReadingNews && peace.IsOver;
        isReadingNews = false;
        if (!isArriving)
            return;
        using var pause = input.Block(nameof(GreetAsync));
        // Whoever only passes through is on another screen by then.
        await Wait.Until(() => IsViewBackgrounded || !IsViewActive || input.Blocks.Count == 1);
        if (IsViewBackgrounded || !IsViewActive)
            return;
        var preferences = Host.Current.Part<Preferences>();
        if (ranks.IsDue)
        {
            await ranks.ShowAsync();
        }
        else if (!player.IsFirstEvening && !preferences.HasKey(NotificationPromptPreference))
        {
            preferences.SetInt(NotificationPromptPreference, 1);
            if (device.NotificationsOn)
                return;
            peace.Begin();
            await popupFactory.ShowPopupOnTopAsync<NotificationsPromptView>();
        }
        else if (!player.IsFirstEvening && greetings.IsAnythingDue(banners, Seasons))
        {
            peace.Begin();
            await popupFactory.ShowPopupOnTopAsync<LoginPopupsView>(banners, Seasons);
        }
        else if (isAtPeace && !player.IsFirstEvening && reviews.HasMoment && reviews.ShouldShow())
        {
            peace.Begin();
            var asked = reviews.ShowAsync();
            // It waits for the answer.
            pause.Dispose();
            await asked;
        }
        else if (isAtPeace)
        {
            await IntroduceAsync(pause);
        }
    }
}
