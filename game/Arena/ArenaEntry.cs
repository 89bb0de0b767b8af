using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The door to the arena of the player's world, and to the one between worlds.</summary>
public sealed partial class ArenaEntryViewModel(
    INetworkService networkService, PlayerDataService playerDataService, IPopupFactory popupFactory, ShardService shardService) : VisualViewModelBase
{
    private const string ClusterArenaRoute = "ClusterArena";
    private const string ClusterRankingsRoute = "ClusterArenaRankings";

    private long clusterArenaNextOpen;
    private bool clusterArenaOpen;
    private long clusterArenaSeasonEnd;

    /// <summary>The next rewards between worlds.</summary>
    [ObservableProperty] private long nextRefresh;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(ClusterArenaSeasonStarted), nameof(EligibleAndStarted), nameof(NotEligibleAndStarted))]
    private long clusterArenaSeasonStartTime;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(EligibleAndStarted), nameof(NotEligibleAndStarted))]
    private bool clusterArenaEligible;

    [ObservableProperty] private string serverName = "";

    /// <summary>The player's score.</summary>
    [ObservableProperty] private long arenaRank;
    [ObservableProperty] private bool isDoingRequest;

    public string ShardName => playerDataService.ShardName;
    public bool ClusterArenaSeasonStarted => shardService.UtxTimeOnShard(playerDataService.Shard) >= ClusterArenaSeasonStartTime;
    public bool EligibleAndStarted => ClusterArenaEligible && ClusterArenaSeasonStarted;
    public bool NotEligibleAndStarted => !ClusterArenaEligible && ClusterArenaSeasonStarted;

    /// <summary>Whether this game has the screens of the arena between worlds.</summary>
    public bool HasClusterArena => popupFactory.TryGetPopupSettingByRoute(ClusterArenaRoute, out _);

    public async Task InitializeAsync()
    {
        IsDoingRequest = true;
        var arenaRequest = networkService.Do(new ArenaRequest { GetScore = true }).FetchAsync<ArenaResponse>();
        var clusterRequest = networkService.Do(new ClusterArenaRequest { GetScore = true }).FetchAsync<ClusterArenaResponse>();
        if (await clusterRequest is not { IsErroredOrMaintenance: false } cluster || await arenaRequest is not { IsErroredOrMaintenance: false } arena)
        {
            if (popupFactory.FindTopPopup<IVisualBase>(x => x.ViewModelHandle == this) is { } view)
                await popupFactory.CloseThisPopupAsync(view);
            return;
        }

        NextRefresh = cluster.NextHandout;
        ClusterArenaEligible = cluster.HasAccess;
        ServerName = shardService.ShardName(playerDataService.Shard);
        ArenaRank = (long)arena.MyScore;
        clusterArenaSeasonEnd = cluster.TimeForSeasonEnd;
        clusterArenaOpen = cluster.State is ClusterArenaState.Open or ClusterArenaState.EndDay;
        if (cluster.State == ClusterArenaState.Ranking)
            clusterArenaNextOpen = ClusterArenaSeasonStartTime = cluster.TimeForNewSeasonStart;
        else if (cluster.State == ClusterArenaState.Recess)
            clusterArenaNextOpen = cluster.TimeForRecessEnd;
        IsDoingRequest = false;
    }

    public async Task ShowArenaAsync()
    {
        if (await popupFactory.ShowPopupOnTopAsync<ArenaView>() is not { } arena)
            return;
        await arena.WaitForExitAsync();
        ArenaRank = (long)arena.ViewModel.User.Score;
    }

    public void ShowClusterArena()
    {
        if (shardService.ShardIsInClusterArenaHandoutPeriod(playerDataService.Shard))
            popupFactory.ShowWarningPopupOnTopAsync("UI/ClusterArenaHandoutInProgressErrorTitle", "UI/ClusterArenaHandoutInProgressError").Forget();
        else if (ClusterArenaEligible && clusterArenaOpen)
            viewMessenger.Send(new NavigateMessage(ClusterArenaRoute, []));
        else
            viewMessenger.Send(new NavigateMessage(ClusterRankingsRoute, [clusterArenaSeasonEnd, NextRefresh, clusterArenaNextOpen]));
    }
}

public sealed class ArenaEntryView : UICanvasComponentView<ArenaEntryViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.InitializeAsync().Forget();

    [Wired]
    public void DoShowArena() => ViewModel.ShowArenaAsync().Forget();

    [Wired]
    public void DoShowClusterArena() => ViewModel.ShowClusterArena();
}
