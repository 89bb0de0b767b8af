/*
 * Loads one leaderboard of players, works out the player's place on it and keeps that place for
 * the next visit. Initialize chooses the board and starts a request; the answer becomes rows,
 * which go to Ranking and then to SetCurrentRank, where UserLeaderboardEntryDetailsUtility yields
 * the text, the value and the movement. Places gather in newRankings and reach the save only in
 * OnExited, so while the screen is open the movement is still measured against the earlier visit.
 * Derived classes can replace the request, the source of the seen places and the way they are
 * kept.
 */
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One leaderboard of players, and how far the player has moved on it since it was last opened.</summary>
public partial class GenericUserRankingsViewModel(PlayerDataService playerData, INetworkService networkService) : VisualViewModelBase
{
    /// <summary>
    /// Kept apart from Seen: if a place went straight into the save, a second request on the same
    /// visit would compare it with itself and show no movement.
    /// </summary>
    private readonly LocalRankings newRankings = new();
    private bool pendingRequest;

    /// <summary>Answers may come after the screen, when nothing can make their rows any more.</summary>
    private bool isGone;

    /// <summary>
    /// The dash also marks that no place is known, and SetCurrentRank tests for it.
    /// </summary>
    [ObservableProperty] private string currentRank = "-";
    [ObservableProperty] private int currentRankValue;

    /// <summary>Places gained since last time.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(DeltaDisplay), nameof(DeltaUp), nameof(DeltaDown), nameof(DeltaChanged))]
    private int delta;

    [ObservableProperty] private Task<List<UserLeaderboardEntryDetails>>? rankingRequestAsync;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsEmpty))]
    private List<UserLeaderboardEntryDetails>? ranking;

    public PlayerDataService PlayerData => playerData;
    public string PlayerName => playerData.CustomName;
    public string GuildName => playerData.Guild?.Name ?? "";
    public long TotalPower => playerData.TotalPower;
    public int PlayerRank => playerData.Rank;
    /// <summary>
    /// False while Ranking is still null, so a list that is loading doesn't count as empty.
    /// </summary>
    public bool IsEmpty => Ranking is { Count: 0 };
    public string DeltaDisplay => Math.Abs(Delta).ToString(System.Globalization.CultureInfo.InvariantCulture);
    public bool DeltaChanged => Delta != 0;
    public bool DeltaUp => Delta > 0;
    public bool DeltaDown => Delta < 0;

    public virtual UserLeaderboardEntryDetails? MyRow { get; set => SetProperty(ref field, value); }

    protected UserLeaderboard Leaderboard { get; private set; }
    protected bool ReverseRankings { get; private set; }

    /// <summary>The places that the player has last seen.</summary>
    protected virtual LocalRankings? Seen => playerData.LocalSaveData?.Rankings;

    /// <summary>The place that is assumed for players beyond the list.</summary>
    protected int DefaultRank { get; init; } = 500;

    public void Initialize(UserLeaderboard leaderboard, bool reverse)
    {
        (Leaderboard, ReverseRankings) = (leaderboard, reverse);
        // The request is built from Leaderboard, so the board has to be set first.
        RequestUserLeaderboard();
    }

    /// <summary>One request at a time.</summary>
    public void RequestUserLeaderboard()
    {
        if (!pendingRequest)
            RankingRequestAsync = DoRankingRequestAsync();
    }

    public async Task<List<UserLeaderboardEntryDetails>> DoRankingRequestAsync()
    {
        // Set before the first await, and cleared in the finally block, so a fetch that throws
        // doesn't block later requests.
        pendingRequest = true;
        try
        {
            var response = await networkService.Do(GenerateLeaderBoardRequest()).ResponseHandling(ResponseHandling.None).FetchAsync<LeaderboardResponse>();
            if (isGone)
                return [];
            var rows = UserLeaderboardEntryDetails.ToList(response, Instantiator);
            // The place is derived from the index, so the order must be final before
            // SetCurrentRank runs. Of three reversed rows, the last becomes place 1.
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
        // The movement is the seen place minus the new one: from 12 to 9 gives 3, which is a gain.
        var (text, value, moved) = UserLeaderboardEntryDetailsUtility.GetCurrentRanking(rows, leaderboard, playerData.Uid, Seen, defaultRank, myRow);
        // With a dash the value is only the default rank and must not be stored as seen. A text
        // such as "500+" does pass, so 500 is stored and a later place 480 counts as 20 gained.
        if (text != "-")
            newRankings.User[leaderboard] = value;
        (CurrentRank, CurrentRankValue, Delta) = (text, value, moved);
        if (myRow is not null)
            MyRow = new(myRow, GuildName);
    }

    public virtual LeaderboardRequest GenerateLeaderBoardRequest() => new() { UserLeaderboard = Leaderboard };

    public override void OnViewModelDestroyed()
    {
        base.OnViewModelDestroyed();
        isGone = true;
    }

    /// <summary>What was seen now is what the next visit compares with.</summary>
    public override void OnExited()
    {
        base.OnExited();
        if (playerData.LocalSaveData is not { } save || newRankings.User.Count == 0)
            return;
        // The table in the save is created only here, once there is a place to put in it.
        foreach (var (leaderboard, place) in newRankings.User)
            Keep(save.Rankings ??= new(), leaderboard, place);
        playerData.SaveLocalData().Forget();
    }

    /// <summary>
    /// The counterpart of Seen: an override has to write where Seen reads, or the next movement is
    /// measured against the wrong places.
    /// </summary>
    protected virtual void Keep(LocalRankings seen, UserLeaderboard leaderboard, int place) => seen.User[leaderboard] = place;
}
