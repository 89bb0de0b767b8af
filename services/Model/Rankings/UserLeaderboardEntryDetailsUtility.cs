using System.Globalization;
using Duskmere;

namespace Nightlore;

public static class UserLeaderboardEntryDetailsUtility
{
    public const string NoRank = "-";

    public static UserLeaderboardUserRank GetCurrentRanking(
        List<UserLeaderboardEntryDetails>? users, UserLeaderboard type, PlayerDataService? playerData, int defaultRank, UserLeaderboardEntry? myUserRow) =>
        GetCurrentRanking(users, type, playerData?.Uid, playerData?.LocalSaveData?.Rankings, defaultRank, myUserRow);

    /// <summary>Returns the player's place, and writes into the player's own row how far it has moved.</summary>
    /// <param name="cachedRankings">The places that the player has last seen.</param>
    /// <param name="defaultRank">The rank of players who are further down than the list goes.</param>
    /// <param name="myUserRow">The player's place according to the server, counted from 1.</param>
    public static UserLeaderboardUserRank GetCurrentRanking(
        List<UserLeaderboardEntryDetails>? users, UserLeaderboard type, string? uid, LocalRankings? cachedRankings,
        int defaultRank, UserLeaderboardEntry? myUserRow)
    {
        if (users is not { Count: > 0 } || string.IsNullOrEmpty(uid))
            return (NoRank, defaultRank, 0);
        var index = users.FindIndex(x => x.Uid == uid);
        var own = RankOf(index, myUserRow?.InternalRankIndex, defaultRank, cachedRankings?.User.GetValueOrDefault(type) ?? 0);
        if (index >= 0)
            users[index].Delta = own.delta;
        return own;
    }

    /// <summary>The same for the player's house.</summary>
    public static UserLeaderboardUserRank GetCurrentRanking(
        List<GuildLeaderboardEntryDetails>? guilds, GuildLeaderboard type, string? gid, LocalRankings? cachedRankings,
        int defaultRank, GuildLeaderboardEntry? myGuildRow)
    {
        if (guilds is null)
            return (NoRank, defaultRank, 0);
        // Rows without a house must not match a player without one.
        var index = string.IsNullOrEmpty(gid) ? -1 : guilds.FindIndex(x => x.Gid == gid);
        var own = RankOf(index, myGuildRow?.InternalRankIndex, defaultRank, cachedRankings?.Guild.GetValueOrDefault(type) ?? 0);
        if (index >= 0)
            guilds[index].Delta = own.delta;
        return own;
    }

    /// <summary>Takes the place from the list; if it isn't there, from the server.</summary>
    private static UserLeaderboardUserRank RankOf(int index, int? told, int defaultRank, int seen)
    {
        var place = index >= 0 ? index + 1 : told < defaultRank ? told : null;
        var value = place ?? defaultRank;
        return (value.ToString(CultureInfo.InvariantCulture) + (place is null ? "+" : ""), value, seen > 0 ? seen - value : 0);
    }
}
