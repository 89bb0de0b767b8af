/*
 * Keeps a page of missions in step with MissionService. Initialize stores the view and the
 * callback, subscribes, and starts ListMissionsAsync, which publishes an unfinished task, loads
 * the page and completes the task with the missions sorted by goal. From then on OnMissionsChanged
 * reads the page again and removes the notification once nothing can be claimed. Claims run
 * through GuardAsync, which after an error drops the cached missions and closes the page. The view
 * field also tells the waiting methods whether the page is still open.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Input;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A special with missions whose goals rise. It has the same name as the missions' page.</summary>
public sealed partial class LimitedMissionViewModel(
    MissionService missionService, PlayerProfile player, OwnedThings owned, ShardService shards,
    IPopupFactory popupFactory, SpecialsService specialsService, ILogger logger, PackageService packages)
    : VisualViewModelBase, IRecipient<OwnedChangedMessage>, IRecipient<LoginRefreshedMessage>
{
    [ObservableProperty] private string name = "";
    [ObservableProperty] private long stop;
    /// <summary>
    /// Stands for the first load only. Later changes arrive through Missions and do not replace
    /// this task.
    /// </summary>
    [ObservableProperty] private Task<List<LimitedMissionClient>>? limitedMissionsAsync;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(Progress), nameof(Countdown), nameof(LastClaimable), nameof(CanClaimAll), nameof(DescriptionKey))]
    private LimitedMissionPageClient? page;

    [ObservableProperty, NotifyPropertyChangedFor(nameof(Progress), nameof(Countdown), nameof(LastClaimable))] private List<LimitedMissionClient> missions = [];
    [ObservableProperty] private List<LimitedMissionFeaturedRewardViewModel> featuredRewards = [];
    private LimitedMissionView? view;
    private SpecialViewModel? specialViewModel;
    private Action? onPopupStackChange;

    /// <summary>The count that all missions share. The last mission has the highest goal, so it shows all of it.</summary>
    public long Progress => missionService.Progress(Page?.Name, Missions.LastOrDefault());
    public bool LastClaimable => missionService.IsClaimable(Page?.Name, Missions.LastOrDefault());
    /// <summary>
    /// Is 0 while no page has loaded.
    /// </summary>
    public long Countdown => Page?.Stop ?? 0;
    public bool CanClaimAll => Page is { } shown && missionService.CanClaimAllLimited(shown.Name);
    public long HeldStones => owned.TotalStones;
    public long ShardReset => shards.UtxOfNextShardReset(player.Shard);
    public string DescriptionKey => Page?.Description ?? "";

    public void Initialize(LimitedMissionView shownOn, string pageName, Action restartAnimation, SpecialViewModel? screen, long end)
    {
        (view, Name, onPopupStackChange, specialViewModel, Stop) = (shownOn, pageName, restartAnimation, screen, end);
        popupFactory.OnStackChanged += OnPopupStackChange;
        // Subscribes both Receive methods at once.
        viewMessenger.RegisterAll(this);
        ListMissionsAsync().Forget();
    }

    public void DoClaim(LimitedMissionClient mission) => DoClaimAsync(mission).Forget();

    /// <summary>
    /// Does nothing before the page has loaded or for a mission already claimed. The completed task
    /// lets a caller await it in either case.
    /// </summary>
    public Task DoClaimAsync(LimitedMissionClient mission) =>
        Page is { } shown && !missionService.IsClaimed(shown.Name, mission) ? GuardAsync(missionService.ClaimAsync(shown.Name, mission)) : Task.CompletedTask;

    public void DoClaimLast()
    {
        if (Missions.LastOrDefault() is { } last)
            DoClaim(last);
    }

    /// <summary>
    /// CanClaimAll is false without a page, so Page can be read here without another test.
    /// </summary>
    public Task DoClaimAllAsync() => CanClaimAll ? GuardAsync(missionService.ClaimAllLimitedMissionsAsync(Page!.Name)) : Task.CompletedTask;

    public void Receive(OwnedChangedMessage message) => OnPropertyChanged(nameof(HeldStones));

    /// <summary>Loads the missions of a new day, which may belong to another page.</summary>
    public void Receive(LoginRefreshedMessage message)
    {
        // Computed from the shard service, so nothing else here would announce a new value.
        OnPropertyChanged(nameof(ShardReset));
        missionService.InitializeAsync().Forget();
    }

    public override void OnExited()
    {
        base.OnExited();
        // Tells ListMissionsAsync and GuardAsync, which may still be waiting, that the page has
        // gone.
        view = null;
        missionService.OnMissionsChanged -= MissionService_OnMissionsChanged;
        popupFactory.OnStackChanged -= OnPopupStackChange;
    }

    [RelayCommand]
    private void DisplayRewardPreview(LimitedMissionClientElement? mission)
    {
        if (mission is not null)
            RewardsCheckView.Show(popupFactory, mission.Reward, "ConsecutivePurchaseRewardPreview", [mission.Goal]);
    }

    /// <summary>Shows the missions once they have loaded; after an error the list is empty.</summary>
    private async Task ListMissionsAsync()
    {
        var first = new TaskCompletionSource<List<LimitedMissionClient>>();
        // Published before the load, so that whoever shows the list can already wait for it.
        LimitedMissionsAsync = first.Task;
        missionService.OnMissionsChanged += MissionService_OnMissionsChanged;
        try
        {
            await missionService.InitializeAsync();
            // The player may have left during the load. The finally block still completes the
            // task, so nobody waits on it forever.
            if (view is null)
                return;
            // The exception is caught and logged just below, and leaves Missions as it was.
            Page = missionService.GetLimitedMissionPage(Name) ?? throw new InvalidOperationException("No limited page for name " + Name);
            Missions = ByGoal(Page);
            // Completed before the featured rewards are fetched, so that slow packages do not hold
            // up the list.
            first.SetResult(Missions);
            await SetFeaturedRewardsAsync();
        }
        catch (Exception e)
        {
            logger.LogException(e);
        }
        finally
        {
            // Has no effect after success. It must be the Try form, because SetResult throws on a
            // task that is already complete.
            first.TrySetResult(Missions);
        }
    }

    private void MissionService_OnMissionsChanged()
    {
        // Changes during the first load are left to ListMissionsAsync, which reads the page itself
        // when the service is ready.
        if (LimitedMissionsAsync is not { IsCompleted: true })
            return;
        Page = missionService.GetLimitedMissionPage(Name);
        if (Page is not { } shown)
            return;
        Missions = ByGoal(shown);
        OnPropertyChanged(nameof(Progress));
        OnPropertyChanged(nameof(LastClaimable));
        // Needed because the Page setter stays silent when the service returns the same object,
        // and Missions does not announce this property.
        OnPropertyChanged(nameof(CanClaimAll));
        // While a mission can still be claimed, the notification has to stay.
        if (missionService.IsAnyClaimable(shown))
            return;
        specialsService.RemoveNotification(Name);
        specialViewModel?.RefreshSpecialsList();
    }

    private async Task SetFeaturedRewardsAsync()
    {
        // Gathered in a local list, since a List announces nothing as it grows; the single
        // assignment at the end does. Values of 0, 2 and 5 in FeaturedArrange give the missions
        // with 5 and 2, in that order.
        var featured = new List<LimitedMissionFeaturedRewardViewModel>();
        foreach (var mission in Missions.Where(static x => x.FeaturedArrange > 0).OrderByDescending(static x => x.FeaturedArrange))
            featured.Add(new(await packages.GetPackageAsync(mission.Reward), mission.Goal));
        FeaturedRewards = featured;
    }

    private void OnPopupStackChange() => onPopupStackChange?.Invoke();

    /// <summary>Waits for a claim. The player has seen any error already, so only the list is loaded again.</summary>
    private async Task GuardAsync(Task claim)
    {
        try
        {
            // A cancelled claim is not caught below: it reaches the caller, the cache is kept and
            // the page stays open.
            await claim;
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            logger.LogException(e);
            missionService.ForceMissionsCacheInvalidation();
            // Null once the player has left, and then there is no page to close.
            if (view is { } shownOn)
                await popupFactory.CloseThisPopupAsync(shownOn.SceneObject);
        }
    }

    /// <summary>
    /// Goals of 30, 10 and 20 become 10, 20 and 30. Progress and the claim of the last mission rely
    /// on this order. A page without missions gives an empty list.
    /// </summary>
    private static List<LimitedMissionClient> ByGoal(LimitedMissionPageClient page) =>
        [.. (page.Missions?.Values.AsEnumerable() ?? []).OrderBy(static x => x.Goal)];
}
