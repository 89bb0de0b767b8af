using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells how far each mission is, and which one comes next.</summary>
public sealed partial class MissionService
{
    private static readonly DailyMissionTask[] iapTasks =
        [DailyMissionTask.IAPTier1, DailyMissionTask.IAPTier2, DailyMissionTask.IAPTier3, DailyMissionTask.IAPTier4,
            DailyMissionTask.IAPTier5, DailyMissionTask.IAPTier6];

    public static long HighActivityGoal => 100;
    public long HighActivityEnd => MissionsClient?.HighActivityEnd ?? 0;

    /// <summary>The list that contains the next mission, and its index there, which is -1 if there is none.</summary>
    public System.Collections.IList? NextMissionArray { get; private set; }
    public int NextMissionIndex { get; private set; } = -1;

    /// <summary>The mission to do next: one of the day or a lasting one.</summary>
    public object? NextMissionClient => NextMissionIndex < 0 ? null : NextMissionArray?[NextMissionIndex];

    public (string? Name, long Progress, long Goal, bool IsClaimable) NextMissionStats => NextMissionClient switch
    {
        DailyMissionClient mission => (mission.Name, Progress(mission), mission.Goal, IsClaimable(mission)),
        LifetimeMissionClient mission => (mission.Name, Progress(mission), mission.Goal, IsClaimable(mission)),
        _ => (null, 0, 0, false),
    };

    public long MissionPointsToday => MissionsClient?.DailiesProgress?.GetValueOrDefault(DailyMissionTask.MissionTask) ?? 0;

    public bool CanClaimAllDaily => DailyMissions?.Exists(x => IsReady(x) && DailyMissionsActivityPoints?.Exists(y => y.Name == x.Name) != true) ?? false;
    public bool CanClaimAllDailyIAP => DailyIAPMissions?.Exists(IsReady) ?? false;
    public bool CanClaimAllLifetime => LifetimeMissions?.Exists(x => Progress(x) >= x.Goal && !IsClaimed(x)) ?? false;
    public bool CanClaimActivityPoints => DailyMissionsActivityPoints?.Exists(IsReady) ?? false;
    public bool CanClaimAnyDailyActivityPoint => DailyMissionsActivityPoints?.Exists(IsClaimable) ?? false;
    public int ClaimableDailyPoints => DailyMissions?.Where(IsReady).Sum(static x => x.Points) ?? 0;

    public bool HasActiveHighActivity =>
        MissionsClient is { HighActivityClaimIndex: >= 0 } known && known.HighActivityClaimIndex < (HighActivityRewards?.Count ?? 0);
    public bool CanClaimHighActivity => HasActiveHighActivity && MissionsClient!.HighActivityClaimIndex < MissionsClient.HighActivityProgress;
    public bool IsHighActivityClaimed => MissionsClient is { HighActivityProgress: >= 1 } known && known.HighActivityClaimIndex >= known.HighActivityProgress;

    public static bool IsTaskEnumIAP(DailyMissionTask task) => iapTasks.Contains(task);

    public static long Progress<T>(Dictionary<T, int>? counts, T task, long goal) where T : notnull => Math.Min(counts?.GetValueOrDefault(task) ?? 0, goal);
    public static long Progress<T>(Dictionary<T, long>? counts, T task, long goal) where T : notnull => Math.Min(counts?.GetValueOrDefault(task) ?? 0, goal);

    public long Progress(DailyMissionClient? mission) => mission is null ? 0 : Progress(MissionsClient?.DailiesProgress, mission.Task, mission.Goal);
    public long Progress(LifetimeMissionClient? mission) => mission is null ? 0 : Progress(MissionsClient?.LifetimeProgress, mission.Task, mission.Goal);
    public long Progress(string? page, LimitedMissionClient? mission) =>
        mission is null || page is null ? 0 : Progress(MissionsClient?.LimitedProgress?.GetValueOrDefault(page), mission.Task, mission.Goal);

    public float ProgressNormalized(DailyMissionClient? mission) => Part(Progress(mission), mission?.Goal);
    public float ProgressNormalized(LifetimeMissionClient? mission) => Part(Progress(mission), mission?.Goal);
    public float ProgressNormalized(string? page, LimitedMissionClient? mission) => Part(Progress(page, mission), mission?.Goal);

    public bool IsClaimed(DailyMissionClient? mission) => mission is not null && MissionsClient?.DailiesClaimed?.Contains(mission.Name) == true;
    public bool IsClaimed(LifetimeMissionClient? mission) => mission is not null && MissionsClient?.LifetimesClaimed?.Contains(mission.Name) == true;
    public bool IsClaimed(string? page, LimitedMissionClient? mission) =>
        mission is not null && page is not null && MissionsClient?.LimitedClaimed?.GetValueOrDefault(page)?.Contains(mission.Name) == true;

    public bool IsClaimable(DailyMissionClient? mission) => mission is not null && IsDailyProgressComplete(mission) && !IsClaimed(mission);
    public bool IsClaimable(LifetimeMissionClient? mission) => mission is not null && Progress(mission) >= mission.Goal && !IsClaimed(mission);
    public bool IsClaimable(string? page, LimitedMissionClient? mission) =>
        mission is not null && page is not null && Progress(page, mission) >= mission.Goal && !IsClaimed(page, mission);
    public bool IsAnyClaimable(LimitedMissionPageClient? page) => page?.Missions?.Values.Any(x => IsClaimable(page.Name, x)) ?? false;

    /// <summary>Whether the mission's goal is reached, claimed or not.</summary>
    public bool IsDailyProgressComplete(DailyMissionClient mission) =>
        MissionsClient?.DailiesProgress is { } counts && counts.TryGetValue(mission.Task, out var count) && count >= mission.Goal;

    public bool CanGoto(DailyMissionClient? mission) => HasRoute(mission?.Popup);
    public bool CanGoto(LifetimeMissionClient? mission) => HasRoute(mission?.Popup);
    public bool CanGoto(string? page, LimitedMissionClient? mission) => HasRoute(GetLimitedMissionPage(page)?.Popup);

    public void Goto(DailyMissionClient? mission) => Open(mission?.Popup);
    public void Goto(LifetimeMissionClient? mission) => Open(mission?.Popup);
    public void Goto(string? page, LimitedMissionClient? mission) => Open(GetLimitedMissionPage(page)?.Popup);

    public LimitedMissionPageClient? GetLimitedMissionPage(string? page) => LimitedMissionsPages?.Find(x => x.Name == page);
    public LimitedMissionClient? GetLimitedMission(string page, string mission) => GetLimitedMissionPage(page)?.Missions?.GetValueOrDefault(mission);

    public bool CanClaimAllLimited(string page) =>
        ListingResponse?.LimitedMissionPages?.Find(x => x.Name == page)?.Missions?.Values.Any(x => Progress(page, x) >= x.Goal && !IsClaimed(page, x)) ?? false;

    public bool IsClaimedHighActivity(int step) => step < (MissionsClient?.HighActivityClaimIndex ?? 0);
    public bool IsNextClaimableHighActivity(int step) => step == MissionsClient?.HighActivityClaimIndex;

    public bool CanGotoNextMission => NextMissionClient switch
    {
        DailyMissionClient mission => CanGoto(mission),
        LifetimeMissionClient mission => CanGoto(mission),
        _ => false,
    };

    public void GotoNextMission()
    {
        if (NextMissionClient is DailyMissionClient daily)
            Goto(daily);
        else if (NextMissionClient is LifetimeMissionClient lifetime)
            Goto(lifetime);
    }

    /// <summary>Whether the player can't open this screen yet.</summary>
    public bool IsPlaceClosed(string? route) => route is not null && doors.Any(x => x.IsClosed(route));

    private static float Part(long progress, long? goal) => goal is null or 0 ? 0 : (float)progress / goal.Value;

    private bool IsReady(DailyMissionClient mission) => Progress(mission) >= mission.Goal && !IsClaimed(mission);

    /// <summary>Whether the screen exists; the server may name one that this version of the game doesn't have.</summary>
    private bool HasRoute(string? path) => !string.IsNullOrEmpty(path) && navigation.Settings.GetRoute(path.Split('?')[0].Split('/')[^1]) is not null;

    private void Open(string? route)
    {
        if (!HasRoute(route))
            return;
        if (doors.FirstOrDefault(x => x.IsClosed(route!)) is { } door)
        {
            door.Explain();
            return;
        }
        if (popupFactory.GetCurrentPopup() is MissionView tasks)
            navigation.NavigateAndReturnAsync(route!, tasks.OwnPath).Forget();
        else
            navigation.Navigate(route!);
    }

    /// <summary>
    /// Chooses the next mission: first those that can be claimed, then the guide's, then all others. What is done behind a closed door is passed over. Doors
    /// open and close without news of missions, so home chooses anew whenever it is shown.
    /// </summary>
    public void ChooseNextMission()
    {
        (NextMissionArray, NextMissionIndex) = (null, -1);
        SetNextMission(DailyIAPMissions, IsClaimable);
        SetNextMission(LifetimeMissions, IsClaimable);
        SetNextMission(DailyMissions, IsClaimable);
        SetNextMission(LifetimeMissions, x => !IsClaimed(x) && x.HomeMenuGuideNumber != 0 && !IsPlaceClosed(x.Popup));
        SetNextMission(DailyMissions, x => !IsClaimed(x) && !IsPlaceClosed(x.Popup));
        SetNextMission(LifetimeMissions, x => !IsClaimed(x) && x.HomeMenuGuideNumber == 0 && !IsPlaceClosed(x.Popup));
    }

    private void BuildNextMission()
    {
        ChooseNextMission();
        messenger.ShowDot(NotificationFlags.Missions, NextMissionStats.IsClaimable || CanClaimHighActivity || CanClaimAnyDailyActivityPoint);
    }

    private void SetNextMission<T>(List<T>? missions, Predicate<T> isNext)
    {
        if (NextMissionArray is null && missions?.FindIndex(isNext) is >= 0 and var index)
            (NextMissionArray, NextMissionIndex) = (missions, index);
    }
}
