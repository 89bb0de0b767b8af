using Duskmere;

namespace Nightlore.Server;

/// <summary>Which houses of a cluster fight each other in the running period: leagues of groups of four. It is stored under the cluster's name.</summary>
public sealed class ClusterWars
{
    private const int Leagues = 3;
    private const long SecondsOfInterest = 7 * Constants.SECONDS_IN_DAY;

    public long Period { get; set; } = -1;

    /// <summary>All houses, the best first, and where each fights.</summary>
    public List<Entry> Ranking { get; set; } = [];

    /// <param name="Instance">Nothing for those who did not get in.</param>
    public sealed record Entry(string Gid, int Shard, string? Instance);

    public static IEnumerable<string> HousesOf(string instance, Call call) => See(WarConstants.ClusterFromInstance(instance), call).Ranking.Where(x => x.Instance == instance).Select(x => x.Gid);

    public static string? InstanceOf(string house, Player player, Call call) =>
        call.Content.ClusterOf(player.Profile.Shard) is { } cluster ? See(cluster, call).Ranking.Find(x => x.Gid == house)?.Instance : null;

    /// <summary>The wars that a shard fights together with others.</summary>
    public static List<string> InstancesOf(int shard, Call call) =>
        call.Content.ClusterOf(shard) is { } cluster && call.Content.Clusters[cluster] is var rules ? WarConstants.GetClusterWarLeagueGroupIDs(rules.NumCGW1, rules.NumCGW2, rules.NumCGW3, cluster) : [];

    public static WarCommandResponse Describe(Call call)
    {
        var (house, shard) = (call.Player.Profile.Gid, call.Player.Profile.Shard);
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
            ClusterGuildBlocked = house is not null && members.Keys.Any(x => call.World.Find<WarBook>(x)?.People.GetValueOrDefault(call.Player.Uid)?.FightsFor is { } before && before != house),
        };
    }

    /// <summary>The first war that reaches a new period ranks all houses of the cluster, pays for the last one and deals out the next.</summary>
    internal static void Deal(string cluster, long period, Call call)
    {
        var wars = Of(cluster, call);
        if (wars.Period == period)
            return;
        var rules = call.Content.Clusters[cluster];
        var groups = WarConstants.GetClusterWarLeagueGroupIDs(rules.NumCGW1, rules.NumCGW2, rules.NumCGW3, cluster);
        var books = groups.Select(x => call.World.Find<WarBook>(x)).OfType<WarBook>().ToArray();
        var ranking = (rules.ShardList ?? []).SelectMany(shard => call.World.Top(Standings.In(shard, Standing.HousePower), int.MaxValue).Select(x => (x.Member, Shard: shard, Power: x.Value)))
            .OrderBy(x => LeagueAfter(x.Member, wars, books))
            .ThenByDescending(x => books.Select(book => book.Houses.GetValueOrDefault(x.Member)?.Score ?? 0).DefaultIfEmpty().Max())
            .ThenByDescending(x => x.Power)
            .Select(x => (Gid: x.Member, x.Shard)).ToList();
        foreach (var book in books)
            War.PayForTheWar(book, ranking.ConvertAll(x => x.Gid), call);

        LetPlayersIn(ranking, groups.Count * WarConstants.GUILDS_PER_CLUSTER_WAR, call);
        var instances = new[] { rules.NumCGW1, rules.NumCGW2, rules.NumCGW3 }.SelectMany((count, league) => Enumerable.Range(0, count * WarConstants.GUILDS_PER_CLUSTER_WAR)
            .Select(place => WarConstants.InstanceNameFromValues(cluster, WarConstants.LeagueNameFromIndex(league + 1), place % count + 1))).ToArray();
        wars.Ranking = [.. ranking.Select((x, place) => new Entry(x.Gid, x.Shard, instances.ElementAtOrDefault(place)))];
        wars.Period = period;
        call.World.Store(cluster, wars);
    }

    private static ClusterWars See(string cluster, Call call) => call.World.See<ClusterWars>(cluster) ?? new();

    private static ClusterWars Of(string cluster, Call call) => call.World.Get<ClusterWars>(cluster);

    /// <summary>The first of a group rises, and the last goes down.</summary>
    private static int LeagueAfter(string house, ClusterWars wars, WarBook[] books)
    {
        if (wars.Ranking.Find(x => x.Gid == house)?.Instance is not { } instance)
            return Leagues + 1;
        var league = WarConstants.LeagueIndexFromInstance(instance);
        var standing = books.Select(x => x.Cached.FinalStanding).FirstOrDefault(x => x?.Exists(score => score.Gid == house) == true);
        return standing is null ? league : standing[0].Gid == house ? league - 1 : standing[^1].Gid == house ? league + 1 : league;
    }

    /// <summary>A house in which somebody plays takes the place of the last one in which nobody does.</summary>
    private static void LetPlayersIn(List<(string Gid, int Shard)> ranking, int places, Call call)
    {
        var played = ranking.Where(x => IsPlayed(x.Gid, call)).ToHashSet();
        for (var place = places; place < ranking.Count; place++)
        {
            var last = ranking.FindLastIndex(places - 1, x => !played.Contains(x));
            if (played.Contains(ranking[place]) && last >= 0)
                (ranking[place], ranking[last]) = (ranking[last], ranking[place]);
        }
    }

    private static bool IsPlayed(string gid, Call call) =>
        call.World.Find<GuildIncidental>(gid)?.Members?.Keys.Any(x => call.World.Find<Neighbour>(x) is null && call.FindPlayer(x)?.Profile.LastLogin > call.Now - SecondsOfInterest) == true;
}
