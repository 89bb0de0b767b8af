using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>The ranking of all worlds, the one of the player's own world, and the rewards for the player's place.</summary>
public sealed partial class ClusterArenaUserRankingsViewModel(
    ShardService shards, PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService,
    CampusService campus, GrandArena grandArena, IPopupFactory popups)
    : SteppedRankingsViewModel(player, save, house, networkService, popups)
{
    [ObservableProperty, NotifyPropertyChangedFor(nameof(ShardIsEmpty))] private List<UserLeaderboardEntryDetails>? shardRanking;
    [ObservableProperty] private Task<List<UserLeaderboardEntryDetails>>? shardRankingAsync;

    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(SeasonOngoing), nameof(ShowSeasonEnd), nameof(ShowReopenCountdown),
        nameof(ShowRewardHandout), nameof(ShowEligiblityUpdate), nameof(ShowFirstFight), nameof(ShowFloor))]
    private long seasonEnd;

    /// <summary>When the arena opens again; 0 while it is open.</summary>
    [ObservableProperty, NotifyPropertyChangedFor(
        nameof(CurrentlyClosed), nameof(ShowSeasonEnd), nameof(ShowReopenCountdown),
        nameof(ShowRewardHandout), nameof(ShowEligiblityUpdate), nameof(ShowFirstFight), nameof(ShowFloor))]
    private long nextOpen;
    [ObservableProperty] private long nextHandout;
    [ObservableProperty] private long championTrophies;

    private GrandArenaTimes times = new(0, 0, 0);

    public override UserLeaderboardEntryDetails? MyRow
    {
        get => base.MyRow;
        set
        {
            base.MyRow = value;
            OnPropertyChanged(string.Empty);
        }
    }

    public string? ProgressBarTierBadgeCurrentAddress => MyRow is null ? null : $"ArenaBadge{Math.Min(MyTier, Tables.HighestClusterTier - 1)}";
    public string? ProgressBarTierBadgeNextAddress => MyRow is null ? null : $"ArenaBadge{Math.Min(MyTier + 1, Tables.HighestClusterTier)}";
    public float Progress => MyRow is null ? 0 : Tables.ProgressToNextClusterTier((int)MyRow.Score);
    public string MyShardName => Player.ShardName;
    public bool SeasonOngoing => SeasonEnd > 0;
    public bool CurrentlyClosed => NextOpen > 0;
    public bool ShowSeasonEnd => SeasonOngoing && !CurrentlyClosed;
    public bool ShowReopenCountdown => SeasonOngoing && CurrentlyClosed && !ShowFloor;
    public bool UserHasScore => MyRow is { Score: > 0 };
    public bool ShowRewardHandout => SeasonOngoing && !CurrentlyClosed && UserHasScore;
    public bool ShowEligiblityUpdate => SeasonOngoing && !CurrentlyClosed && !UserHasScore;

    /// <summary>Whether to explain that a first fight puts the player on the list.</summary>
    public bool ShowFirstFight => ShowEligiblityUpdate && Ranking is { Count: > 0 } && !ShowFloor;

    /// <summary>Whether the player must climb the tower first. The opening time isn't shown then.</summary>
    public bool ShowFloor => SeasonOngoing && !UserHasScore && Ranking is { Count: > 0 } && campus.ConquestLevel < FloorNeeded;
    public int FloorNeeded => Constants.CLUSTER_ARENA_REQUIRED_FLOOR;
    public bool ShardIsEmpty => ShardRanking is { Count: 0 };

    private int MyTier => Tables.ClusterArenaTier((int)(MyRow?.Score ?? 0));

    public void Initialize(GrandArenaTimes told)
    {
        times = told;
        ShowTimes();
        ShardRankingAsync = SetShardRankingAsync();
    }

    /// <summary>The arena has opened or closed, or a night's prizes were given: now the next times count.</summary>
    public async Task GoOnAsync()
    {
        var state = await grandArena.LookAgainAsync();
        if (Leaving.IsCancellationRequested)
            return;
        var told = state is null ? times : GrandArenaTimes.Of(state);
        if (told == times)
        {
            ShowTimes();
            return;
        }
        RequestUserLeaderboard();
        Initialize(told);
    }

    private void ShowTimes()
    {
        var next = times.StillToCome;
        // Closed first, so that nothing counts down to an end that has passed.
        if (next.NextOpen > 0)
            NextOpen = next.NextOpen;
        (SeasonEnd, NextHandout, NextOpen) = next;
    }

    /// <summary>The players of this world, with their places among all worlds.</summary>
    public async Task<List<UserLeaderboardEntryDetails>> SetShardRankingAsync()
    {
        if (RankingRequestAsync is { } request)
            await request;
        OnPropertyChanged(nameof(ShowFirstFight));
        OnPropertyChanged(nameof(ShowFloor));
        OnPropertyChanged(nameof(ShowReopenCountdown));
        var own = new List<UserLeaderboardEntryDetails>();
        foreach (var (row, index) in (Ranking ?? []).Select(static (x, i) => (x, i)))
        {
            row.Place = index + 1;
            if (row.Shard == Player.Shard)
                own.Add(row);
        }
        ChampionTrophies = MyRow is { InternalRankIndex: >= 1 } me
            ? Tables.ClusterArenaReward(me.InternalRankIndex, shards.DayOfWeekForTimestamp(NextHandout, Player.Shard)) : 0;
        return ShardRanking = own;
    }
}
