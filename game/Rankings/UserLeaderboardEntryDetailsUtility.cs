using System.Globalization;
using Duskmere;

namespace Nightlore;

public static class UserLeaderboardEntryDetailsUtility
{
    private const string NoRank = "-";

    public static UserLeaderboardUserRank GetCurrentRanking(
        List<UserLeaderboardEntryDetails>? users, UserLeaderboard type, PlayerDataService? playerData, int defaultRank, UserLeaderboardEntry? myUserRow) =>
        string.IsNullOrEmpty(playerData?.Uid)
            ? (NoRank, defaultRank, 0)
            : GetCurrentRanking(users, type, playerData.Uid, playerData.LocalSaveData?.Rankings, defaultRank, myUserRow);

    /// <summary>Also tells the player's own row how far it has moved.</summary>
    /// <param name="cachedRankings">The places that the player has last seen.</param>
    /// <param name="defaultRank">For whoever stands further down than the list goes.</param>
    /// <param name="myUserRow">The server's word on the player's place, counted from 1.</param>
    public static UserLeaderboardUserRank GetCurrentRanking(
        List<UserLeaderboardEntryDetails>? users, UserLeaderboard type, string? uid, LocalRankings? cachedRankings, int defaultRank, UserLeaderboardEntry? myUserRow)
    {
        if (users is not { Count: > 0 } || string.IsNullOrEmpty(uid))
            return (NoRank, defaultRank, 0);

        var (text, value) = ($"{defaultRank.ToString(CultureInfo.InvariantCulture)}+", defaultRank);
        if (myUserRow is not null && myUserRow.InternalRankIndex < defaultRank)
            (text, value) = (myUserRow.InternalRankIndex.ToString(CultureInfo.InvariantCulture), myUserRow.InternalRankIndex);
        var place = users.FindIndex(x => string.Equals(x.Uid, uid, StringComparison.Ordinal));
        if (place >= 0)
            (text, value) = ((place + 1).ToString(CultureInfo.InvariantCulture), place + 1);

        var seen = cachedRankings?.User.GetValueOrDefault(type) ?? 0;
        var delta = seen > 0 ? seen - value : 0;
        if (place >= 0)
            users[place].Delta = delta;
        return (text, value, delta);
    }
}
