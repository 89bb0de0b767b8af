using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Remembers which counts rose, and shows a toast for one finished mission when a second has passed without changes.</summary>
public sealed partial class MissionService
{
    private const string HighActivityKey = "MissionNotification_CanClaimHighActivity";
    private const double QuietSeconds = 1;
    private const long SecondsOfSilence = 86400;

    private readonly Dictionary<string, long> alreadyNotified = [];
    private readonly LatestTask notification = new();

    /// <summary>The counts at the last toast, or at the start. Lifetime goals that they had reached are no news.</summary>
    private Dictionary<LifetimeMissionTask, long> counted = [];

    /// <summary>Counts that rose since the last toast.</summary>
    public HashSet<DailyMissionTask> DailiesProgressChanged { get; } = [];
    public HashSet<LifetimeMissionTask> LifetimeProgressChanged { get; } = [];

    public static void TrackChangedProgressFromIncidental<T, TCount>(T task, Dictionary<T, TCount> current, Dictionary<T, TCount>? previous, HashSet<T> changed)
        where T : notnull where TCount : IComparable<TCount>
    {
        if (previous is null || !previous.TryGetValue(task, out var before) || before.CompareTo(current[task]) < 0)
            changed.Add(task);
    }

    public void TrackChangedProgressFromFullUpdate(MissionsClient current, MissionsClient? previous)
    {
        if (previous is null)
            return;
        foreach (var task in current.DailiesProgress?.Keys ?? Enumerable.Empty<DailyMissionTask>())
            TrackChangedProgressFromIncidental(task, current.DailiesProgress!, previous.DailiesProgress, DailiesProgressChanged);
        foreach (var task in current.LifetimeProgress?.Keys ?? Enumerable.Empty<LifetimeMissionTask>())
            TrackChangedProgressFromIncidental(task, current.LifetimeProgress!, previous.LifetimeProgress, LifetimeProgressChanged);
    }

    public void ClearNotificationTracks()
    {
        DailiesProgressChanged.Clear();
        LifetimeProgressChanged.Clear();
        NoteCounts();
    }

    /// <summary>Waits another second after each change.</summary>
    public void ResendDelayedNotificationsForTrackedChanges() => DelayedNotificationsForTrackedChanges(notification.Begin(CancellationToken.None)).Forget();

    /// <summary>Shows at most one toast. All missions that were ready for one stay silent for a day.</summary>
    public void UpdateNotificationOverlay()
    {
        if (wasInitializing || IncidentaledMissions is null || popupFactory.FindTopPopup<MissionView>() is not null)
            return;
        var isToasted = false;
        foreach (var mission in DailyMissions ?? [])
        {
            if (DailiesProgressChanged.Remove(mission.Task) && IsClaimable(mission))
                Tell("Daily", mission.Name, mission.Description);
        }
        foreach (var task in LifetimeProgressChanged)
        {
            // The count may have passed several goals at once; the toast names the highest.
            if (fastLifetimeLookup.GetValueOrDefault(task)?.FindLast(x => x.Goal > counted.GetValueOrDefault(task) && IsClaimable(x)) is { } mission)
                Tell("Lifetime", mission.Name, mission.Description);
        }
        LifetimeProgressChanged.Clear();
        NoteCounts();
        if (CanClaimHighActivity)
            Tell("HighActivity", HighActivityKey, HighActivityKey);

        void Tell(string type, string name, string text)
        {
            if (alreadyNotified.GetValueOrDefault(name) > Now)
                return;
            logger.Log(Tag, "Sending mission notification message " + name);
            alreadyNotified[name] = Now + SecondsOfSilence;
            if (isToasted)
                return;
            isToasted = true;
            messenger.Send(new MissionClaimedMessage(type, name) { DescriptionKey = text });
        }
    }

    private void NoteCounts() => counted = new(MissionsClient?.LifetimeProgress ?? []);

    private async Task DelayedNotificationsForTrackedChanges(CancellationToken quiet)
    {
        try
        {
            await Wait.Seconds(QuietSeconds, quiet);
            // A blocked toast would be lost, and its mission silent for a day.
            await Wait.Until(() => !toastBlocks.IsBlocked(NotificationOverlayType.MissionClaimed), quiet);
            UpdateNotificationOverlay();
        }
        catch (OperationCanceledException)
        {
            // Another change has started the wait again.
        }
    }
}
