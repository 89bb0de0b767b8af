using System.Globalization;
using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One leaderboard of guilds, and how far the player's own has moved on it since it was last opened.</summary>
public partial class GenericGuildRankingsViewModel(PlayerDataService playerData, INetworkService networkService) : VisualViewModelBase
{
    private readonly LocalRankings newRankings = new();
    private bool pendingRequest;
    private bool reverseRankings;
    private int defaultRank = 20;
    private GuildLeaderboard guildLeaderboard;
    private GuildLeaderboardEntry? myGuildRow;

    [ObservableProperty] private string currentRank = "-";
    [ObservableProperty] private int currentRankValue;

    /// <summary>Places gained since last time.</summary>
    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(DeltaDisplay), nameof(DeltaUp), nameof(DeltaDown), nameof(DeltaChanged))]
    private int delta;

    [ObservableProperty] private Task<List<GuildLeaderboardEntryDetails>>? rankingRequestAsync;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsEmpty))]
    private List<GuildLeaderboardEntryDetails>? ranking;

    public PlayerDataService PlayerData => playerData;
    public string PlayerName => playerData.CustomName;
    public long TotalPower => playerData.TotalPower;
    public int PlayerRank => playerData.Rank;
    public bool HasHouse => playerData.Gid is { Length: > 0 };
    public string GuildName => playerData.Guild?.Name ?? "";
    public string GuildIcon => playerData.Guild is { } guild ? "GuildIcon_" + guild.GetIcon() : "";
    public long MemberCount => playerData.Guild?.MemberCount ?? 0;
    public int GuildMaxMembers => playerData.GuildMaxMemberCount;
    public int GuildLevel => playerData.GuildLevel;
    public ulong GuildFame => myGuildRow?.Score ?? 0;
    public bool IsEmpty => Ranking is { Count: 0 };
    public string DeltaDisplay => Math.Abs(Delta).ToString(CultureInfo.InvariantCulture);
    public bool DeltaChanged => Delta != 0;
    public bool DeltaUp => Delta > 0;
    public bool DeltaDown => Delta < 0;

    public void Initialize(GuildLeaderboard leaderboard, bool reverse, int defaultRank)
    {
        (guildLeaderboard, reverseRankings, this.defaultRank) = (leaderboard, reverse, defaultRank);
        RequestGuildLeaderboard();
    }

    /// <summary>One request at a time.</summary>
    public void RequestGuildLeaderboard()
    {
        if (!pendingRequest)
            RankingRequestAsync = DoRankingRequestAsync();
    }

    public async Task<List<GuildLeaderboardEntryDetails>> DoRankingRequestAsync()
    {
        pendingRequest = true;
        try
        {
            var response = await networkService.Do(GenerateLeaderBoardRequest()).ResponseHandling(ResponseHandling.None).FetchAsync<LeaderboardResponse>();
            if (response is not { IsErroredOrMaintenance: false })
                return Ranking = [];
            var rows = (response.GuildRows ?? []).ConvertAll(static x => new GuildLeaderboardEntryDetails(x, null));
            if (reverseRankings)
                rows.Reverse();
            Ranking = rows;
            SetCurrentRank(rows, guildLeaderboard, defaultRank, response.MyGuildRow);
            return rows;
        }
        finally
        {
            pendingRequest = false;
        }
    }

    public void SetCurrentRank(List<GuildLeaderboardEntryDetails>? rows, GuildLeaderboard leaderboard, int rankBeyondList, GuildLeaderboardEntry? myRow)
    {
        if (rows is null || string.IsNullOrEmpty(playerData.Uid))
        {
            CurrentRank = "-";
            return;
        }
        if (myRow is not null)
        {
            myGuildRow = myRow;
            OnPropertyChanged(nameof(GuildFame));
        }

        // Rows without a guild are nobody's, and so not those of a player without one.
        var place = playerData.Gid is { Length: > 0 } gid ? rows.FindIndex(x => x.Gid == gid) : -1;
        var (text, value) = place >= 0
            ? ((place + 1).ToString(CultureInfo.InvariantCulture), place + 1)
            : ($"{rankBeyondList.ToString(CultureInfo.InvariantCulture)}+", rankBeyondList);
        var seen = playerData.LocalSaveData?.Rankings?.Guild.GetValueOrDefault(leaderboard) ?? 0;
        Delta = seen < 1 ? 0 : seen - value;
        if (place >= 0)
            rows[place].Delta = Delta;
        newRankings.Guild[leaderboard] = value;
        (CurrentRank, CurrentRankValue) = (text, value);
    }

    public virtual LeaderboardRequest GenerateLeaderBoardRequest() => new() { GuildLeaderboard = guildLeaderboard };

    /// <summary>What was seen now is what the next visit compares with.</summary>
    public override void OnExited()
    {
        base.OnExited();
        if (playerData.LocalSaveData is not { } save || newRankings.Guild.Count == 0)
            return;
        foreach (var (leaderboard, place) in newRankings.Guild)
            (save.Rankings ??= new()).Guild[leaderboard] = place;
        playerData.SaveLocalData().Forget();
    }
}
