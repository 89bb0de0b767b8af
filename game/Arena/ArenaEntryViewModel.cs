/*
 * Gathers what the entry screen shows about both arenas and opens either one. InitializeAsync
 * needs an answer from both servers' requests, or it closes the screen; Show then turns the arena
 * between worlds' answer into bindable times and eligibility. GoOnAsync repeats only that second
 * question, and falls back on the answer kept in known. The derived flags combine eligibility, the
 * shard's clock and the season's end.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The door to the arena of the player's world, and to the one between worlds.</summary>
public sealed partial class ArenaEntryViewModel(
    INetworkService networkService, PlayerProfile player, IPopupFactory popupFactory, ShardService shardService, GrandArena grandArena) : VisualViewModelBase
{
    /// <summary>The next rewards between worlds.</summary>
    [ObservableProperty] private long nextRefresh;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(ClusterArenaSeasonStarted), nameof(EligibleAndStarted), nameof(NotEligibleAndStarted))]
    private long clusterArenaSeasonStartTime;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(EligibleAndStarted), nameof(NotEligibleAndStarted))]
    private bool clusterArenaEligible = true;

    /// <summary>0 while the arena is closed, and until the server has answered.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(nameof(IsClusterArenaOpen))] private long clusterArenaSeasonEnd;

    [ObservableProperty] private string serverName = "";

    /// <summary>The player's score.</summary>
    [ObservableProperty] private long arenaRank;
    [ObservableProperty] private bool isDoingRequest;

    /// <summary>
    /// The answer shown last. GoOnAsync shows it again when the server is silent, so that its times
    /// are worked out anew.
    /// </summary>
    private ClusterArenaResponse? known;

    public string ShardName => player.ShardName;
    /// <summary>
    /// Compares with the shard's clock at each reading. The default start of 0 counts as begun once
    /// that clock is at 0 or later, so until an answer comes it is the season end of 0 that keeps
    /// IsClusterArenaOpen false.
    /// </summary>
    public bool ClusterArenaSeasonStarted => shardService.UtxTimeOnShard(player.Shard) >= ClusterArenaSeasonStartTime;
    public bool EligibleAndStarted => ClusterArenaEligible && ClusterArenaSeasonStarted;
    public bool NotEligibleAndStarted => !ClusterArenaEligible && ClusterArenaSeasonStarted;
    public bool IsClusterArenaOpen => EligibleAndStarted && ClusterArenaSeasonEnd > 0;
    public int FloorNeeded => Constants.CLUSTER_ARENA_REQUIRED_FLOOR;
    public bool HasClusterArena => grandArena.Exists;

    public async Task InitializeAsync()
    {
        IsDoingRequest = true;
        // Both requests are started before either is awaited, so they overlap instead of adding up
        // their waiting times.
        var arenaRequest = networkService.Do(new ArenaRequest { GetScore = true }).FetchForPageAsync<ArenaResponse>();
        var clusterRequest = grandArena.AskAsync();
        if (await clusterRequest is not { } cluster || await arenaRequest is not { } arena)
        {
            if (popupFactory.FindTopPopup<IVisualBase>(x => x.ViewModelHandle == this) is { } view)
                await popupFactory.CloseThisPopupAsync(view);
            return;
        }

        ServerName = shardService.ShardName(player.Shard);
        ArenaRank = (long)arena.MyScore;
        Show(cluster);
        IsDoingRequest = false;
    }

    /// <summary>The arena between worlds has opened or closed.</summary>
    public async Task GoOnAsync()
    {
        // With neither a new answer nor a known one, the screen keeps its values.
        if ((await grandArena.LookAgainAsync() ?? known) is { } cluster)
            Show(cluster);
    }

    public async Task ShowArenaAsync()
    {
        if (await popupFactory.ShowPopupOnTopAsync<ArenaView>() is not { } arena)
            return;
        await arena.WaitForExitAsync();
        ArenaRank = (long)arena.ViewModel.User.Score;
    }

    /// <summary>It may have opened or closed since this screen was opened.</summary>
    public void ShowClusterArena() => grandArena.EnterAsync().Forget();

    private void Show(ClusterArenaResponse cluster)
    {
        known = cluster;
        var times = GrandArenaTimes.Of(cluster).StillToCome;
        (NextRefresh, ClusterArenaEligible, ClusterArenaSeasonStartTime) = (cluster.NextHandout, cluster.HasAccess, times.NextOpen);
        // Set last, because this property announces IsClusterArenaOpen, which also reads the
        // eligibility and start time set just before. A reopening time above 0 means closed, so
        // the end becomes 0 whatever SeasonEnd holds.
        ClusterArenaSeasonEnd = times.NextOpen > 0 ? 0 : times.SeasonEnd;
    }
}
