using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Notes which counts rose, and tells of one mission that can be claimed once it has been quiet for a second.</summary>
public sealed partial class MissionService
{
    private const string HighActivityKey = "MissionNotification_CanClaimHighActivity";
    private const double QuietSeconds = 1;
    private const long SecondsOfSilence = 86400;

    private readonly Dictionary<string, long> alreadyNotified = [];
    private readonly LatestTask notification = new();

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
    }

    /// <summary>Every change starts the quiet time anew.</summary>
    public void ResendDelayedNotificationsForTrackedChanges() => DelayedNotificationsForTrackedChanges(notification.Begin(CancellationToken.None)).Forget();

    /// <summary>Sends one toast at most. Whatever would have deserved one is silent for a day.</summary>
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
            // Progress may have jumped over several goals: the highest one that waits is told.
            if (fastLifetimeLookup.GetValueOrDefault(task)?.FindLast(IsClaimable) is { } mission)
                Tell("Lifetime", mission.Name, mission.Description);
        }
        LifetimeProgressChanged.Clear();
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

    private async Task DelayedNotificationsForTrackedChanges(CancellationToken quiet)
    {
        try
        {
            await Wait.Seconds(QuietSeconds, quiet);
            // A toast that is held back would be lost, and the mission silent for a day.
            await Wait.Until(() => !toastBlocks.IsBlocked(NotificationOverlayType.MissionClaimed), quiet);
            UpdateNotificationOverlay();
        }
        catch (OperationCanceledException)
        {
            // Something else has changed.
        }
    }
}
