using Duskmere;

namespace Nightlore.Server;

/// <summary>The groups of a cluster's houses in the running period: leagues with groups of four. Stored under the cluster's name.</summary>
public sealed class ClusterWars
{
    private const int Leagues = 3;
    private const long SecondsOfInterest = 7 * Constants.SECONDS_IN_DAY;

    public long Period { get; set; } = -1;

    /// <summary>All houses, the best first, with the war of each.</summary>
    public List<Entry> Ranking { get; set; } = [];

    /// <param name="Instance">Null for houses that are in no group.</param>
    public sealed record Entry(string Gid, int Shard, string? Instance);

    public static IEnumerable<string> HousesOf(string instance, Call call) => See(WarConstants.ClusterFromInstance(instance), call).Ranking.Where(x => x.Instance == instance).Select(x => x.Gid);

    public static string? InstanceOf(string house, Player player, Call call) =>
        call.Content.ClusterOf(player.ProfileSeen.Shard) is { } cluster ? See(cluster, call).Ranking.Find(x => x.Gid == house)?.Instance : null;

    /// <summary>Names of the wars that a shard fights together with others.</summary>
    public static List<string> InstancesOf(int shard, Call call) => call.Content.ClusterOf(shard) is { } cluster ? InstancesOf(cluster, call) : [];

    /// <summary>The highest league first.</summary>
    internal static List<string> InstancesOf(string cluster, Call call) =>
        call.Content.Clusters[cluster] is var rules ? WarConstants.GetClusterWarLeagueGroupIDs(rules.NumCGW1, rules.NumCGW2, rules.NumCGW3, cluster) : [];

    public static WarCommandResponse Describe(Call call)
    {
        var (house, shard) = (call.Player.ProfileSeen.Gid, call.Player.ProfileSeen.Shard);
        if (call.Content.ClusterOf(shard) is not { } cluster)
            return new() { ClusterWars = new() { MemberData = [] } };
        var ranking = See(cluster, call).Ranking;
        var members = InstancesOf(shard, call).ToDictionary(x => x, _ => new List<ClusterWarMemberData>());
        for (var place = 0; place < ranking.Count; place++)
        {
            if (ranking[place] is { Instance: { } instance } entry && members.TryGetValue(instance, out var group))
                group.Add(new() { Gid = entry.Gid, Shard = entry.Shard, Rank = place + 1 });
        }
        return new()
        {
            ClusterWars = new() { MemberData = members, UnqualifiedGuildRank = ranking.FindIndex(x => x.Gid == house && x.Instance is null) + 1 },
            ClusterGuildBlocked = house is not null && members.Keys.Any(x => call.World.See<WarBook>(x)?.People.GetValueOrDefault(call.Player.Uid)?.FightsFor is { } before && before != house),
        };
    }

    /// <summary>Begins a new period, once for all wars of the cluster: ranks the houses, pays for the last war and draws new groups.</summary>
    /// <param name="start">Beginning of the period.</param>
    internal static void Deal(string cluster, long period, long start, Call call)
    {
        var wars = Of(cluster, call);
        if (wars.Period == period)
            return;
        var groups = InstancesOf(cluster, call);
        var books = groups.Select(x => call.World.Find<WarBook>(x)).OfType<WarBook>().ToArray();
        var ranking = (call.Content.Clusters[cluster].ShardList ?? []).SelectMany(shard => call.World.Top(Standings.In(shard, Standing.HousePower), int.MaxValue).Select(x => (x.Member, Shard: shard, Power: x.Value)))
            .OrderBy(x => LeagueAfter(x.Member, wars, books))
            .ThenByDescending(x => books.Select(book => book.Houses.GetValueOrDefault(x.Member)?.Score ?? 0).DefaultIfEmpty().Max())
            .ThenByDescending(x => x.Power)
            .Select(x => (Gid: x.Member, x.Shard)).ToList();
        foreach (var book in books)
            War.PayForTheWar(book, ranking.ConvertAll(x => x.Gid), call, isAbroad: true);

        var drawn = Draw(ranking, groups, FindPlayed(ranking.Select(static x => x.Gid), start, call).Contains);
        wars.Ranking = [.. ranking.Select(x => new Entry(x.Gid, x.Shard, drawn.GetValueOrDefault(x.Gid)))];
        wars.Period = period;
        call.World.Store(cluster, wars);
    }

    private static ClusterWars See(string cluster, Call call) => call.World.See<ClusterWars>(cluster) ?? new();

    private static ClusterWars Of(string cluster, Call call) => call.World.Get<ClusterWars>(cluster);

    /// <summary>Ranks the houses: the first of a group rises, and the last one falls.</summary>
    private static int LeagueAfter(string house, ClusterWars wars, WarBook[] books)
    {
        if (wars.Ranking.Find(x => x.Gid == house)?.Instance is not { } instance)
            return Leagues + 1;
        var league = WarConstants.LeagueIndexFromInstance(instance);
        var standing = books.Select(x => x.Cached.FinalStanding).FirstOrDefault(x => x?.Exists(score => score.Gid == house) == true);
        return standing is null ? league : standing[0].Gid == house ? league - 1 : standing[^1].Gid == house ? league + 1 : league;
    }

    /// <summary>
    /// Draws the groups. The best houses come into the highest league, and houses of one shard into different groups
    /// where possible. Houses with players always get a place.
    /// </summary>
    /// <param name="ranking">All houses, the best first.</param>
    /// <param name="groups">Names of the wars, the highest league first.</param>
    internal static Dictionary<string, string> Draw(List<(string Gid, int Shard)> ranking, List<string> groups, Func<string, bool> isPlayed)
    {
        var places = groups.Count * WarConstants.GUILDS_PER_CLUSTER_WAR;
        var played = ranking.Where(x => isPlayed(x.Gid)).Take(places).ToHashSet();
        var invited = ranking.Where(x => !played.Contains(x)).GroupBy(static x => x.Shard)
            .SelectMany(shard => shard.Select((x, number) => (House: x, Number: number + played.Count(y => y.Shard == shard.Key)))).OrderBy(static x => x.Number).Select(static x => x.House)
            .Take(places - played.Count).Concat(played).ToHashSet();
        var members = groups.ToDictionary(static x => x, static _ => new List<(string Gid, int Shard)>());
        var left = ranking.FindAll(invited.Contains);
        // The groups of a league choose in turns.
        foreach (var group in members.GroupBy(static x => WarConstants.LeagueIndexFromInstance(x.Key)).SelectMany(static x => Enumerable.Repeat(x, WarConstants.GUILDS_PER_CLUSTER_WAR).SelectMany(static x => x)))
        {
            if (left.Count == 0)
                break;
            var next = left.MinBy(x => group.Value.Count(y => y.Shard == x.Shard));
            group.Value.Add(next);
            left.Remove(next);
        }
        return members.SelectMany(static x => x.Value.Select(house => (house.Gid, Group: x.Key))).ToDictionary(static x => x.Gid, static x => x.Group);
    }

    /// <summary>The houses in which a player was around in the week before that time. A server that was off makes up for it later. What so many people do meanwhile is no conflict.</summary>
    internal static HashSet<string> FindPlayed(IEnumerable<string> houses, long time, Call call) => call.World.Glance(() => houses.Where(x =>
        call.World.See<GuildIncidental>(x)?.Members?.Keys.Any(uid => !call.World.IsNeighbour(uid) && call.World.See<UserDataIncidental>(uid)?.LastLogin > time - SecondsOfInterest) == true).ToHashSet());
}
