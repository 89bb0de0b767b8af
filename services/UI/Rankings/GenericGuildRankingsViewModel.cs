/*
 * Fetches one guild leaderboard and offers its rows for binding. Initialize stores the board, the
 * direction and the default rank, then starts a request; the answer becomes Ranking, and
 * SetCurrentRank hands the same rows to the base class, which shows the own place and the change
 * since the last visit. The request takes these settings from fields, so Initialize has to come
 * before a bare RequestGuildLeaderboard.
 */
using CommunityToolkit.Mvvm.ComponentModel;
using Duskmere;

namespace Nightlore;

/// <summary>One leaderboard of guilds, and how far the player's own has moved on it since it was last opened.</summary>
public partial class GenericGuildRankingsViewModel(
    PlayerProfile player, PlayerSave save, HouseMembership house, INetworkService networkService) : RankingViewModelBase(player, save, house)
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

    public string PlayerName => Player.CustomName;
    public long TotalPower => Player.TotalPower;
    public int PlayerRank => Player.Rank;
    public bool HasHouse => House.Gid is { Length: > 0 };
    public string GuildName => House.Guild?.Name ?? "";
    public string GuildIcon => House.Guild is { } guild ? guild.IconAddress : "";
    public long MemberCount => House.Guild?.MemberCount ?? 0;
    public int GuildMaxMembers => House.MostMembers;
    public int GuildLevel => House.Level;
    /// <summary>
    /// Stays 0 until an answer has carried a row for the own guild.
    /// </summary>
    public ulong GuildFame => myGuildRow?.Score ?? 0;
    /// <summary>
    /// False while Ranking is still null, so a list that hasn't loaded yet doesn't count as empty.
    /// </summary>
    public bool IsEmpty => Ranking is { Count: 0 };

    public void Initialize(GuildLeaderboard leaderboard, bool reverse, int defaultRank)
    {
        (guildLeaderboard, reverseRankings, this.defaultRank) = (leaderboard, reverse, defaultRank);
        RequestGuildLeaderboard();
    }

    /// <summary>Starts a request, unless one is running.</summary>
    public void RequestGuildLeaderboard()
    {
        // DoRankingRequestAsync sets the flag before its first await, so a second call right after
        // this one already finds it set.
        if (!pendingRequest)
            RankingRequestAsync = DoRankingRequestAsync();
    }

    public async Task<List<GuildLeaderboardEntryDetails>> DoRankingRequestAsync()
    {
        pendingRequest = true;
        try
        {
            // Without a response the list becomes empty rather than null, which turns IsEmpty
            // true. The place and the fame keep their earlier values, as SetCurrentRank is
            // skipped.
            if (await networkService.Do(GenerateLeaderBoardRequest()).AskQuietly().FetchGoodAsync<LeaderboardResponse>() is not { } response)
                return Ranking = [];
            var rows = GuildLeaderboardEntryDetails.ToList(response, guildLeaderboard);
            // Reverse works in place and a List announces no changes, so it has to run before
            // Ranking is set.
            if (reverseRankings)
                rows.Reverse();
            Ranking = rows;
            SetCurrentRank(rows, guildLeaderboard, defaultRank, response.MyGuildRow);
            return rows;
        }
        finally
        {
            // Runs after a failure too; otherwise one exception would block all later requests.
            pendingRequest = false;
        }
    }

    public void SetCurrentRank(List<GuildLeaderboardEntryDetails>? rows, GuildLeaderboard leaderboard, int rankBeyondList, GuildLeaderboardEntry? myRow)
    {
        // An answer without an own row keeps the fame from the earlier one.
        if (myRow is not null)
        {
            myGuildRow = myRow;
            OnPropertyChanged(nameof(GuildFame));
        }
        ShowPlace(rows, leaderboard, rankBeyondList, myRow);
    }

    public virtual LeaderboardRequest GenerateLeaderBoardRequest() => new() { GuildLeaderboard = guildLeaderboard };
}
