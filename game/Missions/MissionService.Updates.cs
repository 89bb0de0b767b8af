using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Takes over the server's news, and updates the lists.</summary>
public sealed partial class MissionService
{
    private const string Tag = nameof(MissionService);
    private const string ActivityPoint = "ActivityPoint";
    private const int GuidesFirst = 10000;

    private long lastRank = -1;
    private long lastMaxPower = -1;
    private long lastCharactersEver = -1;
    private long lastPostCardsEver = -1;

    /// <summary>The latest progress that came with another answer.</summary>
    public MissionsClient? IncidentaledMissions { get; private set; }

    public void OnIncidental(GameResponse response)
    {
        var news = response.Incidentals;
        if (news.Missions is { } progress)
        {
            Merge(progress);
            ResendDelayedNotificationsForTrackedChanges();
        }
        if (response is MissionsResponse { MissionsProgress: not null } missions)
        {
            Apply(missions);
            ResendDelayedNotificationsForTrackedChanges();
        }
        if (MissionsClient is null)
            return;
        if (profile.Uid is { } uid && news.Users?.Find(x => x.Uid == uid) is { } player)
            Raise(LifetimeMissionTask.PlayerRank, Tables.HeroLevel(player.Exp), ref lastRank);
        if (news.TotalPower is { } power)
            Raise(LifetimeMissionTask.MaxPower, power, ref lastMaxPower);
        if (news.Ownership is { } owned)
        {
            Raise(LifetimeMissionTask.OwnChar, owned.CharactersEver, ref lastCharactersEver);
            Raise(LifetimeMissionTask.OwnPC, owned.PostcardsEver, ref lastPostCardsEver);
        }
    }

    /// <summary>Updates the lists, the next mission and the red dot. A new call replaces one that still waits for packages.</summary>
    public async Task UpdateMissions(CancellationToken cancel)
    {
        if (ListingResponse is not { } listing || MissionsClient is null)
            return;
        var daily = listing.DailyMissions!.ToLookup(static x => x.Name.Contains(ActivityPoint, StringComparison.OrdinalIgnoreCase));
        DailyMissionsActivityPoints = [.. daily[true]];
        DailyMissions = [.. daily[false].OrderBy(OrderOf).ThenBy(static x => x.Goal)];
        DailyIAPMissions = [.. listing.DailyIAPMissions!.OrderBy(OrderOf).ThenByDescending(ProgressNormalized)];
        CombineLifetimeMissions(listing.LifetimeMissions!);
        LimitedMissionsPages = [.. listing.LimitedMissionPages!];
        foreach (var (name, mission) in LimitedMissionsPages.SelectMany(static x => x.Missions ?? []))
            mission.Name = name;

        if (await FetchHighActivityAsync(listing, cancel) is { } rewards)
            HighActivityRewards = rewards;
        if (cancel.IsCancellationRequested)
            return;
        BuildNextMission();
        OnMissionsChanged?.Invoke();
    }

    /// <summary>Loads all rewards in one request, so that the cells find them at once.</summary>
    private async Task<List<PackagePayout>?> FetchHighActivityAsync(MissionsResponse listing, CancellationToken cancel)
    {
        var steps = listing.HighActivityRewards ?? [];
        var names = steps.Concat(listing.DailyMissions!.Select(static x => x.Reward)).Concat(listing.DailyIAPMissions!.Select(static x => x.Reward))
            .Concat(listing.LifetimeMissions!.Select(static x => x.Reward))
            .Concat(listing.LimitedMissionPages!.SelectMany(static x => x.Missions?.Values ?? Enumerable.Empty<LimitedMissionClient>())
                .Select(static x => x.Reward));
        var packages = await packageService.GetPackagesDictAsync([.. names.Distinct()], ResponseHandling.ShowError);
        return cancel.IsCancellationRequested ? null : [.. steps.Select(x => packages?.GetValueOrDefault(x) ?? new())];
    }

    /// <summary>Takes over progress that came with another answer. New values replace old ones, even if they are lower.</summary>
    private void Merge(MissionsClient news)
    {
        if (MissionsClient is not { } known)
        {
            MissionsClient = news;
        }
        else
        {
            IncidentaledMissions = news;
            if (IsPast(known.NextDaily))
                (known.DailiesClaimed, known.DailiesProgress) = ([], []);
            if (IsPast(known.NextIAPReset))
                (known.LimitedClaimed, known.LimitedProgress) = ([], []);
            (known.DailiesClaimed ??= []).UnionWith(news.DailiesClaimed ?? []);
            (known.LifetimesClaimed ??= []).UnionWith(news.LifetimesClaimed ?? []);
            foreach (var (page, claimed) in news.LimitedClaimed ?? [])
                ((known.LimitedClaimed ??= []).TryGetValue(page, out var before) ? before : known.LimitedClaimed[page] = []).UnionWith(claimed);
            foreach (var (task, count) in news.DailiesProgress ?? [])
            {
                TrackChangedProgressFromIncidental(task, news.DailiesProgress!, known.DailiesProgress, DailiesProgressChanged);
                (known.DailiesProgress ??= [])[task] = count;
            }
            foreach (var (task, count) in news.LifetimeProgress ?? [])
            {
                TrackChangedProgressFromIncidental(task, news.LifetimeProgress!, known.LifetimeProgress, LifetimeProgressChanged);
                (known.LifetimeProgress ??= [])[task] = count;
            }
            foreach (var (page, progress) in news.LimitedProgress ?? [])
            {
                var pageProgress = (known.LimitedProgress ??= []).TryGetValue(page, out var before) ? before : known.LimitedProgress[page] = [];
                foreach (var (task, count) in progress)
                    pageProgress[task] = count;
            }
            // The server sends either all or none of these.
            if (news.NextDaily != 0)
            {
                (known.NextDaily, known.NextIAPReset, known.HighActivityEnd) = (news.NextDaily, news.NextIAPReset, news.HighActivityEnd);
                (known.ActiveHighActivity, known.HighActivityClaimIndex, known.HighActivityProgress) = (news.ActiveHighActivity,
                    news.HighActivityClaimIndex, news.HighActivityProgress);
            }
        }
        StartRebuild();
    }

    private void Apply(MissionsResponse response)
    {
        if (ReferenceEquals(response, ListingResponse))
        {
            logger.Log(Tag, "Missions didn't change in response");
            return;
        }
        // A late answer's lists still count, but not what had been claimed by then.
        if (answerOrder.IsNewest(response, nameof(Incidentals.Missions)) || MissionsClient is null)
        {
            TrackChangedProgressFromFullUpdate(response.MissionsProgress!, MissionsClient);
            MissionsClient = response.MissionsProgress;
        }
        if (response is { LifetimeMissions: not null, DailyMissions: not null, LimitedMissionPages: not null, DailyIAPMissions: not null })
        {
            ClearNotificationTracks();
            ListingResponse = response;
        }
        wasInitializing = true;
        StartRebuild();
    }

    private void StartRebuild()
    {
        rebuild = RebuildAsync(rebuilding.Begin(CancellationToken.None));
        rebuild.Forget();
    }

    private async Task RebuildAsync(CancellationToken cancel)
    {
        await UpdateMissions(cancel);
        if (cancel.IsCancellationRequested)
            return;
        wasInitializing = false;
        IsLoaded |= ListingResponse is not null;
    }

    /// <summary>Raises a count that the game derives from other news. It never goes down.</summary>
    private void Raise(LifetimeMissionTask task, long value, ref long last)
    {
        var progress = MissionsClient!.LifetimeProgress ??= [];
        if (last < value && progress.GetValueOrDefault(task) < value)
        {
            progress[task] = value;
            LifetimeProgressChanged.Add(task);
            ResendDelayedNotificationsForTrackedChanges();
        }
        last = value;
    }

    private int OrderOf(DailyMissionClient mission) => IsClaimable(mission) ? -1 : IsClaimed(mission) ? 1 : 0;

    private void CombineLifetimeMissions(List<LifetimeMissionClient> missions)
    {
        fastLifetimeLookup.Clear();
        foreach (var task in missions.GroupBy(static x => x.Task))
            fastLifetimeLookup[task.Key] = [.. task.OrderBy(static x => x.Goal)];
        fastLifetimeFamilyLookup.Clear();
        var current = new List<LifetimeMissionClient>();
        foreach (var family in missions.GroupBy(static x => x.Family))
        {
            List<LifetimeMissionClient> steps = fastLifetimeFamilyLookup[family.Key] = [.. family.OrderBy(static x => x.OrderInFamily)];
            current.Add(steps.Find(x => !IsClaimed(x)) ?? steps[^1]);
        }
        LifetimeMissions = [.. current
            .OrderBy(x => IsClaimable(x) ? 0 : IsClaimed(x) ? 2 : 1)
            .ThenBy(static x => x.HomeMenuGuideNumber != 0 ? x.HomeMenuGuideNumber - GuidesFirst : x.Forder)];
    }
}
