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
        Arena.ListOf(player), [player.ProfileSeen.Shard], call.Content.Arena.FirstScore, RefillableCurrency.Arena, ReplayType.Arena,
        APIExceptionConstants.ARENA_TOO_SOON, APIExceptionConstants.ARENA_CANNOT_AFFORD);

    public static Ladder OfCluster(string cluster, Call call) => new(
        Standings.Between(cluster), call.Content.Clusters[cluster].ShardList!, call.Content.Arena.Between.FirstScore,
        RefillableCurrency.ClusterArena, ReplayType.ClusterArena,
        APIExceptionConstants.CLUSTER_ARENA_TOO_SOON, APIExceptionConstants.CLUSTER_ARENA_CANNOT_AFFORD);

    public long ScoreOf(Player player, Call call) => call.World.ValueIn(List, player.Uid) ?? (IsBetweenShards ? FirstScore : FirstScoreOf(player, call));

    /// <summary>Players on the ladder whose defenders have about this strength, nearest first.</summary>
    public IEnumerable<Rival> FindAsStrongAs(double strength, Call call) =>
        from x in Shards.SelectMany(x => call.World.Near(Standings.In(x, Standing.Defence), (long)strength, MostNear))
        orderby Math.Abs(x.Value - strength)
        let score = call.World.ValueIn(List, x.Member)
        where score is not null && call.World.See<UserDataIncidental>(x.Member) is not null
        select new Rival(x.Member, x.Value, score.Value, call.World.See<Neighbour>(x.Member)?.StaysBehind == true);

    public ArenaState StateOf(Player player, Call call) => call.World.Get<ArenaState>(player.Uid, Key);

    public void Store(Player player, ArenaState state, Call call) => call.World.Store(player.Uid, state, Key);

    private static Place[] StrengthsOfNeighbours(int shard, Call call)
    {
        var neighbours = call.World.Survey(Standings.In(shard, Standing.Neighbours)).Select(static x => x.Member).ToHashSet();
        return [.. call.World.Survey(Standings.In(shard, Standing.Defence)).Where(x => neighbours.Contains(x.Member))];
    }

    /// <summary>The median strength of the neighbours who keep up with somebody.</summary>
    public static double UsualStrengthOn(int shard, bool isBetweenShards, Call call)
    {
        var all = StrengthsOfNeighbours(shard, call);
        var some = call.World.Glance(() => Array.FindAll(all, x => KeepsUp(call.World.See<Neighbour>(x.Member))));
        var usual = some.Length > 0 ? some : all;
        return Math.Max(1, usual.Select(static x => x.Value).Order().ElementAtOrDefault(usual.Length / 2));

        // On shards without players, half of the neighbours follow nobody and remain beginners.
        bool KeepsUp(Neighbour? neighbour) => neighbour is { StaysBehind: false } && (!isBetweenShards || neighbour.Progress > 0);
    }

    /// <summary>Moves the scores of a shard's neighbours towards what their strength deserves. New ones begin there.</summary>
    public static void Drift(string list, int shard, int nights, bool isBetweenShards, Call call)
    {
        var rules = call.Content.Arena;
        Func<double, long> scoreFor = isBetweenShards ? rules.Between.ScoreFor : rules.ScoreFor;
        var share = 1 - Math.Pow(1 - rules.DriftPerDay, nights);
        var usual = UsualStrengthOn(shard, isBetweenShards, call);
        foreach (var (neighbour, strength, _) in StrengthsOfNeighbours(shard, call))
        {
            var luck = Math.Pow(10, (double)call.Chance.Next(-rules.MostPerFight, rules.MostPerFight + 1) / rules.ScoreForTenfoldStrength);
            var earned = scoreFor(luck * Math.Max(1, strength) / usual);
            var now = call.World.ValueIn(list, neighbour);
            call.World.Enter(list, neighbour, Math.Max(isBetweenShards ? 1 : 0, now is { } score ? (long)(score + share * (earned - score)) : earned));
        }
    }

    private long FirstScoreOf(Player player, Call call)
    {
        var strength = Odds.StrengthOf(player);
        return call.World.Glance(
            () => Math.Min(FirstScore, (long)FindAsStrongAs(strength, call).Take(Peers).Select(static x => x.Score).DefaultIfEmpty(FirstScore).Average()));
    }

    /// <summary>Buys more challenges with stones. Each refill of a day costs more than the one before.</summary>
    public void Refill(int times, Player player, Call call)
    {
        var refills = player.Refills;
        var before = refills.StoneRefillsToday.GetValueOrDefault(Tries);
        if (times < 1 || times > (IsBetweenShards ? Tables.MAX_CLUSTER_ARENA_REFILLS - before : Arena.MostRefillsAtOnce))
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        player.Pay(new()
        {
            Currency = new()
            {
                [Constants.TOTAL_STONES] = IsBetweenShards
                    ? Tables.ClusterArenaRefillStonesCost(times, before)
                    : Tables.ArenaRefillStonesCost(times, before)
            }
        });
        var progress = refills.Progress[Tries];
        progress.Amount += times * progress.ProgressPerStoneRefill;
        refills.StoneRefillsToday[Tries] = before + times;
        call.World.Store(player.Uid, refills);
    }
}

/// <param name="StaysBehind">Whether it is a neighbour for newcomers.</param>
public sealed record Rival(string Uid, long Strength, long Score, bool StaysBehind);
