using Duskmere;

namespace Nightlore.Server;

/// <summary>The rows of players and houses in rankings.</summary>
internal static class Rows
{
    /// <summary>Null for a player who no longer exists.</summary>
    /// <param name="index">From 0 in a list; in the asking player's own row the place, from 1.</param>
    public static UserLeaderboardEntry? Of(Place place, int index, Call call) =>
        call.World.See<UserDataIncidental>(place.Member) is not { } profile ? null : new()
        {
            Uid = place.Member,
            UserName = profile.CustomName ?? "",
            Gid = profile.Gid,
            Exp = (ulong)profile.Exp,
            Display = new() { Mob = profile.Icon },
            Message = profile.CustomMessage,
            Score = (ulong)place.Value,
            TotalPower = (ulong)(call.World.ValueIn(Standings.In(profile.Shard, Standing.TotalPower), place.Member) ?? 0),
            Shard = profile.Shard,
            Extra = place.Note,
            InternalRankIndex = index,
            Updated = CommonUtils.DateTimeFromUTX(profile.LastLogin),
        };

    /// <param name="index">As above.</param>
    public static GuildLeaderboardEntry? OfHouse(string gid, long score, int index, Call call)
    {
        if (call.World.See<GuildIncidental>(gid) is not { } house)
            return null;
        var leader = house.Members?.FirstOrDefault(x => x.Value.Role == GuildRole.GrandMaster).Key;
        var shard = leader is null ? 0 : call.World.See<UserDataIncidental>(leader)?.Shard ?? 0;
        return new()
        {
            Gid = gid,
            GuildName = house.Name ?? "",
            Icon = house.Icon,
            Intro = house.Intro,
            Score = (ulong)score,
            Gxp = (ulong)(house.Xp ?? 0),
            TotalPower = call.World.ValueIn(Standings.In(shard, Standing.HousePower), gid) ?? 0,
            Shard = $"{shard}",
            InternalRankIndex = index,
            LeaderName = house.LeaderName,
            LeaderUid = leader,
            Members = (byte)house.MemberCount,
            MinPower = house.TotalPowerMin,
            Approval = house.ApprovalNeeded ? (byte)1 : (byte)0,
        };
    }

    /// <summary>The houses of all rows, each once.</summary>
    public static List<GuildLeaderboardEntry> HousesOf(IEnumerable<UserLeaderboardEntry> rows, Call call) =>
        [.. rows.Select(x => x.Gid).OfType<string>().Distinct().Select(x => OfHouse(x, 0, 0, call)).OfType<GuildLeaderboardEntry>()];
}
