using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Claims the rewards of finished missions.</summary>
public sealed partial class MissionService
{
    /// <summary>The most rewards that one request claims.</summary>
    private const int BatchItemsLimit = 100;

    /// <summary>Claims a mission from either list of the day; returns false if there is nothing to claim.</summary>
    /// <exception cref="InvalidOperationException">The server refused. The player has seen the error.</exception>
    public async Task<bool> ClaimDailyAsync(DailyMissionClient mission)
    {
        await FetchNewDayAsync();
        if (!IsClaimable(mission))
            return false;
        var isIAP = DailyIAPMissions?.Contains(mission) == true || IsTaskEnumIAP(mission.Task);
        List<string> names = [mission.Name];
        return await RunClaimRequestAsync(
            isIAP ? new() { DailyIAPMissionsToClaim = names } : new() { DailyMissionsToClaim = names }, await packageService.GetPackageAsync(mission.Reward));
    }

    public async Task<bool> ClaimAsync(LifetimeMissionClient mission) =>
        IsClaimable(mission) && await RunClaimRequestAsync(new() { LifetimeMissionsToClaim = [mission.Name] }, await GetRewardPackageAsync(mission));

    public async Task<bool> ClaimAsync(string page, LimitedMissionClient mission)
    {
        await FetchNewDayAsync();
        return IsClaimable(page, mission)
            && await RunClaimRequestAsync(new() { LimitedMissionsToClaim = new() { [page] = [mission.Name] } },
                await packageService.GetPackageAsync(mission.Reward));
    }

    public async Task<bool> ClaimHighActivityAsync()
    {
        await FetchNewDayAsync();
        return CanClaimHighActivity
            && await RunClaimRequestAsync(new() { ClaimNextHighActivity = true },
                HighActivityRewards!.ElementAtOrDefault(MissionsClient!.HighActivityClaimIndex));
    }

    /// <param name="request">The missions to claim.</param>
    /// <param name="expected">The reward to show if the answer doesn't contain one.</param>
    public async Task<bool> RunClaimRequestAsync(MissionsRequest request, PackagePayout? expected)
    {
        var response = await networkService.Do(request).FetchGoodAsync<MissionsResponse>();
        if (response is null)
            throw new InvalidOperationException("Failed to claim from server");
        OnHandleMissionClaimPayoutRewarding(response.Payout ?? expected);
        return true;
    }

    public void OnHandleMissionClaimPayoutRewarding(PackagePayout? payout)
    {
        if (payout is { CountAllItems: > 0 })
            RewardsLootView.Show(popupFactory, payout);
    }

    public Task<PackagePayout?> GetRewardPackageAsync(DailyMissionClient mission) => packageService.GetPackageAsync(mission.Reward, ResponseHandling.None);
    public Task<PackagePayout?> GetRewardPackageAsync(LifetimeMissionClient mission) => packageService.GetPackageAsync(mission.Reward, ResponseHandling.None);
    public Task<PackagePayout?> GetRewardPackageAsync(LimitedMissionClient mission) => packageService.GetPackageAsync(mission.Reward, ResponseHandling.None);

    /// <summary>Claims the mission that the home screen shows.</summary>
    public void ClaimNextMission() => Guard(NextMissionClient switch
    {
        DailyMissionClient mission => ClaimDailyAsync(mission),
        LifetimeMissionClient mission => ClaimAsync(mission),
        _ => Task.CompletedTask,
    }).Forget();

    public void ClaimHighActivity() => Guard(ClaimHighActivityAsync()).Forget();

    /// <summary>Claims all missions of the day. The chests that their points open are claimed one by one.</summary>
    public Task ClaimAllDailyMissionsAsync() =>
        GenericClaimAllAsync(BuildClaimableDailyMissions, x => new() { DailyMissionsToClaim = x }, static x => x.Reward, static x => x.Name);

    public Task ClaimAllDailyIAPMissionsAsync() =>
        GenericClaimAllAsync(BuildClaimableDailyIAPMissions, x => new() { DailyIAPMissionsToClaim = x }, static x => x.Reward, static x => x.Name);

    public Task ClaimAllLifetimeMissionsAsync() =>
        GenericClaimAllAsync(BuildClaimableLifetimeMissions, x => new() { LifetimeMissionsToClaim = x }, static x => x.Reward, static x => x.Name);

    public Task ClaimAllLimitedMissionsAsync(string page) =>
        GenericClaimAllAsync(() => BuildClaimableLimitedMissions(page), x => new() { LimitedMissionsToClaim = new() { [page] = x } },
            static x => x.Reward, static x => x.Name);

    public List<DailyMissionClient> BuildClaimableDailyMissions() =>
        ListingResponse?.DailyMissions?.FindAll(x => IsClaimable(x) && DailyMissionsActivityPoints?.Exists(y => y.Name == x.Name) != true) ?? [];

    public List<DailyMissionClient> BuildClaimableDailyIAPMissions() => ListingResponse?.DailyIAPMissions?.FindAll(IsClaimable) ?? [];

    /// <summary>All finished missions of all families, including those that the list doesn't show yet.</summary>
    public List<LifetimeMissionClient> BuildClaimableLifetimeMissions() => ListingResponse?.LifetimeMissions?.FindAll(IsClaimable) ?? [];

    public List<LimitedMissionClient> BuildClaimableLimitedMissions(string page) =>
        [.. ListingResponse?.LimitedMissionPages?.Find(x => x.Name == page)?.Missions?.Values.Where(x => IsClaimable(page, x)) ?? []];

    /// <summary>Claims in several requests until nothing is left, since a reward may finish another mission. One popup shows everything.</summary>
    /// <exception cref="InvalidOperationException">A request was refused. The rewards of earlier ones have been shown.</exception>
    private async Task GenericClaimAllAsync<T>(Func<List<T>> buildClaimablesList, Func<List<string>, MissionsRequest> createRequestFromBatch,
        Func<T, string> getRewardName, Func<T, string> getMissionName)
    {
        await FetchNewDayAsync();
        var (gathered, attempted, batch, rows) = (new PackagePayout(), new HashSet<string>(), new List<(string Name, PackagePayout? Reward)>(), 0);
        try
        {
            while (buildClaimablesList().FindAll(x => !attempted.Contains(getMissionName(x))) is { Count: > 0 } missions)
            {
                foreach (var mission in missions)
                {
                    var reward = await packageService.GetPackageAsync(getRewardName(mission));
                    // A package that couldn't be loaded counts as one reward.
                    var count = reward?.CountAllItems ?? 1;
                    if (batch.Count > 0 && rows + count >= BatchItemsLimit)
                        await SendAsync();
                    batch.Add((getMissionName(mission), reward));
                    rows += count;
                }
                await SendAsync();
            }
        }
        finally
        {
            OnHandleMissionClaimPayoutRewarding(gathered);
        }

        async Task SendAsync()
        {
            var names = batch.ConvertAll(static x => x.Name);
            attempted.UnionWith(names);
            logger.Log(Tag, $"Claimed {names.Count} {typeof(T).Name} missions");
            var response = await networkService.Do(createRequestFromBatch(names)).FetchGoodAsync<MissionsResponse>();
            if (response is null)
            {
                logger.LogError(Tag, $"Failed to claim {names.Count} {typeof(T).Name} missions");
                throw new InvalidOperationException("Claim all failed");
            }
            foreach (var (_, reward) in batch)
                gathered.AddPayout(reward ?? new());
            batch.Clear();
            rows = 0;
        }
    }

    /// <summary>
    /// Just after midnight, the list may still be yesterday's. What was finished then comes by letter. A second press meanwhile would claim the same again.
    /// </summary>
    private Task FetchNewDayAsync() => HasResetPassed ? InitializeAsync(NetworkService.BLOCK_AND_SHOW_ERROR) : Task.CompletedTask;

    private async Task Guard(Task claim)
    {
        try
        {
            await claim;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            logger.LogException(e);
            ForceMissionsCacheInvalidation();
        }
    }
}
