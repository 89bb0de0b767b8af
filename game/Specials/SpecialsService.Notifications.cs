using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Red dots of specials: rewards that can be claimed, and free spins that are available again.</summary>
public sealed partial class SpecialsService
{
    private const long FirstPause = 5;
    private const long LongestPause = 300;

    /// <summary>For each package, the request to send and the time at which its free spins return.</summary>
    private readonly Dictionary<string, (TimedCumulativeBonusPackageRequest Request, long Time)> freeSpinNotifications = [];
    private bool isAskingForFreeSpins;
    private (long Length, long Until) pause;

    public void RemoveNotification(string name)
    {
        var seen = specials.FindAll(x => x.Name == name && x.HasNotification);
        seen.ForEach(static x => x.HasNotification = false);
        if (seen.Count > 0)
            CheckNotifications();
    }

    public void CheckNotifications()
    {
        messenger.ShowDot(NotificationFlags.SpecialsClaim, specials.Exists(static x => x.HasNotification));
    }

    /// <summary>Removes the home screen's red dot on leaving the specials, if none of them has a dot left.</summary>
    public void CleanupNotificationBubblesCheck()
    {
        if (!specials.Exists(static x => x.HasNotification))
            messenger.Send(new NotificationBubbleViewedMessage(NotificationFlags.SpecialsClaim));
    }

    public void SetNextTimedCumulativeFreeSpinNotificationBubbleTime(
        string name, TimedCumulativeBonusPackageRequest request, long resetTime, bool includeMidnight)
    {
        freeSpinNotifications[name] = (request, includeMidnight ? Math.Min(resetTime, shards.UtxOfNextShardReset(player.Shard)) : resetTime);
        if (specialsTable.GetValueOrDefault(name) is { } special)
            special.HasNotification = false;
    }

    public bool HasNotificationBubbleFreeSpins(string name) => freeSpinNotifications.TryGetValue(name, out var reminder) && reminder.Time < time.NowUTX;

    /// <summary>Asks in the background whether a free spin is due, and shows its red dot. After errors it waits longer each time.</summary>
    public async Task ProcessTimedCumulativeFreeSpinsNotificationBubblesAsync()
    {
        var now = time.NowUTX;
        if (isAskingForFreeSpins || freeSpinNotifications.Count == 0 || now < pause.Until)
            return;
        isAskingForFreeSpins = true;
        var updated = false;
        try
        {
            foreach (var name in freeSpinNotifications.Keys.ToArray())
            {
                if (!freeSpinNotifications.TryGetValue(name, out var reminder) || reminder.Time >= now)
                    continue;
                var response = await network.Do(reminder.Request).ResponseHandling(ResponseHandling.None).FetchGoodAsync<TimedCumulativeBonusPackageResponse>();
                if (response is null)
                {
                    pause.Length = Math.Clamp(pause.Length * 2, FirstPause, LongestPause);
                    pause.Until = now + pause.Length;
                    break;
                }
                pause = default;
                freeSpinNotifications.Remove(name);
                messenger.Send(new NotificationBubbleMessage(NotificationFlags.SpecialsClaim));
                if (specialsTable.GetValueOrDefault(name) is { } special)
                    updated = special.HasNotification = true;
            }
        }
        finally
        {
            isAskingForFreeSpins = false;
        }
        if (updated)
            OnSpecialsUpdated?.Invoke();
    }

    /// <summary>Updates the dots of missions. Runs after all other listeners, so that the missions know their progress.</summary>
    private void IncidentalsListener(GameResponse? response)
    {
        if (response is null)
            return;
        var changed = false;
        foreach (var name in (response as SyncResponse)?.SpecialClaims ?? [])
        {
            if (specials.Find(x => x.Name == name) is { } special)
                changed = special.HasNotification = true;
        }
        foreach (var name in response.Incidentals.Missions?.LimitedProgress?.Keys ?? Enumerable.Empty<string>())
        {
            if (missions.GetLimitedMissionPage(name) is not { } page
                || specials.Find(x => x.Type == SpecialType.LimitedMissionPage && x.Name == name) is not { } special)
            {
                continue;
            }
            // A reward may also have been claimed on the tasks' screen.
            var isReady = missions.IsAnyClaimable(page);
            changed |= special.HasNotification != isReady;
            special.HasNotification = isReady;
        }
        if (changed)
            CheckNotifications();
    }
}

/// <summary>Checks for returned free spins while its screen is shown.</summary>
public sealed class FreeSpinWatch : RepeatedLook
{
    [Inject] private SpecialsService specials = null!;

    protected override void Look() => specials.ProcessTimedCumulativeFreeSpinsNotificationBubblesAsync().Forget();
}
