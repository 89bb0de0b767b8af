using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One leaderboard of players, and how far the player has moved on it since it was last opened.</summary>
public partial class GenericUserRankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService) : RankingViewModelBase(player, save, house)
{
    private bool pendingRequest;

    /// <summary>Answers may come after the screen, when nothing can make their rows any more.</summary>
    private bool isGone;

    [ObservableProperty] private Task<List<UserLeaderboardEntryDetails>>? rankingRequestAsync;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsEmpty))]
    private List<UserLeaderboardEntryDetails>? ranking;

    public string PlayerName => Player.CustomName;
    public string GuildName => House.Guild?.Name ?? "";
    public long TotalPower => Player.TotalPower;
    public int PlayerRank => Player.Rank;
    public bool IsEmpty => Ranking is { Count: 0 };

    public virtual UserLeaderboardEntryDetails? MyRow { get; set => SetProperty(ref field, value); }

    protected INetworkService Network => networkService;
    protected UserLeaderboard Leaderboard { get; private set; }
    protected bool ReverseRankings { get; private set; }

    /// <summary>The place that is assumed for players beyond the list.</summary>
    protected int DefaultRank { get; init; } = 500;

    public void Initialize(UserLeaderboard leaderboard, bool reverse)
    {
        (Leaderboard, ReverseRankings) = (leaderboard, reverse);
        RequestUserLeaderboard();
    }

    /// <summary>Starts a request, unless one is running.</summary>
    public void RequestUserLeaderboard()
    {
        if (!pendingRequest)
            RankingRequestAsync = DoRankingRequestAsync();
    }

    public async Task<List<UserLeaderboardEntryDetails>> DoRankingRequestAsync()
    {
        pendingRequest = true;
        try
        {
            var response = await networkService.Do(GenerateLeaderBoardRequest()).AskQuietly().FetchAsync<LeaderboardResponse>();
            if (isGone)
                return [];
            // A list that is only asked for anew stays as it was.
            if (response is not { IsErroredOrMaintenance: false } && Ranking is { Count: > 0 } known)
                return known;
            var rows = UserLeaderboardEntryDetails.ToList(response, Instantiator);
            if (ReverseRankings)
                rows.Reverse();
            Ranking = rows;
            SetCurrentRank(rows, Leaderboard, DefaultRank, response?.MyUserRow);
            return rows;
        }
        finally
        {
            pendingRequest = false;
        }
    }

    /// <param name="myRow">The server's word on the player.</param>
    public virtual void SetCurrentRank(List<UserLeaderboardEntryDetails>? rows, UserLeaderboard leaderboard, int defaultRank, UserLeaderboardEntry? myRow)
    {
        ShowPlace(rows, leaderboard, defaultRank, myRow);
        if (myRow is not null)
            MyRow = new(myRow, GuildName);
    }

    public virtual LeaderboardRequest GenerateLeaderBoardRequest() => new() { UserLeaderboard = Leaderboard };

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        isGone = true;
    }
}
