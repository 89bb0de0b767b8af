using Brindle;
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>One leaderboard of guilds, and how far the player's own has moved on it since it was last opened.</summary>
public partial class GenericGuildRankingsViewModel(PlayerDataService playerData, INetworkService networkService) : RankingViewModelBase(playerData)
{
    private bool pendingRequest;
    private bool reverseRankings;
    private int defaultRank = 20;
    private GuildLeaderboard guildLeaderboard;
    private GuildLeaderboardEntry? myGuildRow;

    [ObservableProperty] private Task<List<GuildLeaderboardEntryDetails>>? rankingRequestAsync;

    [ObservableProperty]
    [NotifyPropertyChangedFor(nameof(IsEmpty))]
    private List<GuildLeaderboardEntryDetails>? ranking;

    public string PlayerName => PlayerData.CustomName;
    public long TotalPower => PlayerData.TotalPower;
    public int PlayerRank => PlayerData.Rank;
    public bool HasHouse => PlayerData.Gid is { Length: > 0 };
    public string GuildName => PlayerData.Guild?.Name ?? "";
    public string GuildIcon => PlayerData.Guild is { } guild ? "GuildIcon_" + guild.GetIcon() : "";
    public long MemberCount => PlayerData.Guild?.MemberCount ?? 0;
    public int GuildMaxMembers => PlayerData.GuildMaxMemberCount;
    public int GuildLevel => PlayerData.GuildLevel;
    public ulong GuildFame => myGuildRow?.Score ?? 0;
    public bool IsEmpty => Ranking is { Count: 0 };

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
        if (myRow is not null)
        {
            myGuildRow = myRow;
            OnPropertyChanged(nameof(GuildFame));
        }
        ShowPlace(rows, leaderboard, rankBeyondList, myRow);
    }

    public virtual LeaderboardRequest GenerateLeaderBoardRequest() => new() { GuildLeaderboard = guildLeaderboard };
}
