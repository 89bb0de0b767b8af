using Duskmere;

namespace Nightlore.Server;

/// <summary>A list on which players fight for their place: each shard has one, and each cluster of shards.</summary>
/// <param name="Shards">The shards whose players meet there.</param>
/// <param name="FirstScore">The score of new players. On a shard's own ladder, it isn't higher than that of players of the same strength.</param>
/// <param name="Tries">The currency that a challenge costs.</param>
public sealed record Ladder(string List, List<int> Shards, int FirstScore, RefillableCurrency Tries, ReplayType Replays, string TooSoon, string NoTries)
{
    private const int MostNear = 16;
    private const int Peers = 4;

    public bool IsBetweenShards => Tries == RefillableCurrency.ClusterArena;

    /// <summary>The key under which a player's <see cref="ArenaState"/> is stored.</summary>
    private string Key => IsBetweenShards ? List : "";

    public static Ladder OfShard(Player player, Call call) => new(
        Arena.ListOf(player), [player.ProfileSeen.Shard], call.Content.Arena.FirstScore, RefillableCurrency.Arena, ReplayType.Arena, APIExceptionConstants.ARENA_TOO_SOON, APIExceptionConstants.ARENA_CANNOT_AFFORD);

    public static Ladder OfCluster(string cluster, Call call) => new(
        Standings.Between(cluster), call.Content.Clusters[cluster].ShardList!, call.Content.Arena.Between.FirstScore, RefillableCurrency.ClusterArena, ReplayType.ClusterArena,
        APIExceptionConstants.CLUSTER_ARENA_TOO_SOON, APIExceptionConstants.CLUSTER_ARENA_CANNOT_AFFORD);

    public long ScoreOf(Player player, Call call) => call.World.ValueIn(List, player.Uid) ?? (IsBetweenShards ? FirstScore : FirstScoreOf(player, call));

    /// <summary>Players on the ladder whose defenders have about this strength, nearest first.</summary>
    public IEnumerable<Rival> FindAsStrongAs(double strength, Call call) =>
        from x in Shards.SelectMany(x => call.World.Near(Standings.In(x, Standing.Defence), (long)strength, MostNear))
        orderby Math.Abs(x.Value - strength)
        let score = call.World.ValueIn(List, x.Member)
        where score is not null && call.World.See<UserDataIncidental>(x.Member) is not null
        select new Rival(x.Member, x.Value, score.Value);

    public ArenaState StateOf(Player player, Call call) => call.World.Get<ArenaState>(player.Uid, Key);

    public void Store(Player player, ArenaState state, Call call) => call.World.Store(player.Uid, state, Key);

    /// <summary>Each neighbour's strength, divided by the median.</summary>
    public static Dictionary<string, double> StrengthsOfNeighbours(int shard, Call call)
    {
        var neighbours = call.World.Survey(Standings.In(shard, Standing.Neighbours)).Select(static x => x.Member).ToHashSet();
        var strengths = call.World.Survey(Standings.In(shard, Standing.Defence)).Where(x => neighbours.Contains(x.Member)).ToDictionary(static x => x.Member, static x => Math.Max(1.0, x.Value));
        // The median.
        var usual = strengths.Values.Order().ElementAtOrDefault(strengths.Count / 2);
        return strengths.ToDictionary(static x => x.Key, x => x.Value / usual);
    }

    /// <summary>Moves the scores of a shard's neighbours towards what their strength deserves. New ones begin there.</summary>
    /// <param name="scoreFor">The score for a strength, divided by the median.</param>
    public static void Drift(string list, int shard, int nights, Func<double, long> scoreFor, long least, Call call)
    {
        var rules = call.Content.Arena;
        var share = 1 - Math.Pow(1 - rules.DriftPerDay, nights);
        foreach (var (neighbour, strength) in StrengthsOfNeighbours(shard, call))
        {
            var earned = scoreFor(strength) + call.Chance.Next(-rules.MostPerFight, rules.MostPerFight + 1);
            var now = call.World.ValueIn(list, neighbour);
            call.World.Enter(list, neighbour, Math.Max(least, now is { } score ? (long)(score + share * (earned - score)) : earned));
        }
    }

    private long FirstScoreOf(Player player, Call call)
    {
        var strength = Odds.StrengthOf(player.WorthOfDefenders(PlatoonType.Arena));
        return call.World.Glance(() => Math.Min(FirstScore, (long)FindAsStrongAs(strength, call).Take(Peers).Select(static x => x.Score).DefaultIfEmpty(FirstScore).Average()));
    }

    /// <summary>Buys more challenges with stones. Each refill of a day costs more than the one before.</summary>
    public void Refill(int times, Player player, Call call)
    {
        var refills = player.Refills;
        var before = refills.StoneRefillsToday.GetValueOrDefault(Tries);
        if (times < 1 || times > (IsBetweenShards ? Tables.MAX_CLUSTER_ARENA_REFILLS - before : Arena.MostRefillsAtOnce))
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = IsBetweenShards ? Tables.ClusterArenaRefillStonesCost(times, before) : Tables.ArenaRefillStonesCost(times, before) } });
        var progress = refills.Progress[Tries];
        progress.Amount += times * progress.ProgressPerStoneRefill;
        refills.StoneRefillsToday[Tries] = before + times;
        call.World.Store(player.Uid, refills);
    }
}

public sealed record Rival(string Uid, long Strength, long Score);
