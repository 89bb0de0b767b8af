using Duskmere;

namespace Nightlore.Server;

/// <summary>A list on which players fight for their place: each shard has one, and each cluster of shards.</summary>
/// <param name="FirstScore">What everybody begins with.</param>
/// <param name="Tries">What a challenge costs.</param>
public sealed record Ladder(string List, int FirstScore, RefillableCurrency Tries, ReplayType Replays, string TooSoon, string NoTries)
{
    public bool IsBetweenShards => Tries == RefillableCurrency.ClusterArena;

    /// <summary>Under which an <see cref="ArenaState"/> is stored.</summary>
    private string Key => IsBetweenShards ? List : "";

    public static Ladder OfShard(Player player, Call call) => new(
        Arena.ListOf(player), call.Content.Arena.FirstScore, RefillableCurrency.Arena, ReplayType.Arena, APIExceptionConstants.ARENA_TOO_SOON, APIExceptionConstants.ARENA_CANNOT_AFFORD);

    public static Ladder OfCluster(string cluster, Call call) => new(
        Standings.Between(cluster), call.Content.Arena.Between.FirstScore, RefillableCurrency.ClusterArena, ReplayType.ClusterArena,
        APIExceptionConstants.CLUSTER_ARENA_TOO_SOON, APIExceptionConstants.CLUSTER_ARENA_CANNOT_AFFORD);

    public long ScoreOf(Player player, Call call) => call.World.ValueIn(List, player.Uid) ?? FirstScore;

    public ArenaState StateOf(Player player, Call call) => call.World.Get<ArenaState>(player.Uid, Key);

    public void Store(Player player, ArenaState state, Call call) => call.World.Store(player.Uid, state, Key);

    /// <summary>More challenges for stones; each refill of a day costs more than the one before.</summary>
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
