using System.Globalization;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The ranking of this week's event. The neighbours' points are computed from the time.</summary>
internal sealed class EventRanking
{
    private const long SecondsBetweenLooks = 600;
    private const long SecondsPerWeek = 7 * Constants.SECONDS_IN_DAY;

    /// <summary>The beginning of the list's week.</summary>
    public long Start { get; set; }

    /// <summary>When the neighbours were last counted.</summary>
    public long At { get; set; }

    /// <returns>The name of the list.</returns>
    public static string UpToDate(Call call)
    {
        var shard = call.Player.ProfileSeen.Shard;
        var start = EventRules.StartFor(shard, call.Now, call.Content);
        var list = ListOf(shard, start);
        var state = call.World.Get<EventRanking>($"{shard}");
        if (state.Start == start && CommonUtils.IsWaiting(state.At + SecondsBetweenLooks, call.Now, SecondsBetweenLooks))
            return list;
        if (state.Start != start)
            ForgetOthers(shard, start, call.World);
        (state.Start, state.At) = (start, call.Now);
        call.World.Store($"{shard}", state);
        foreach (var place in call.World.Survey(Standings.In(shard, Standing.Neighbours)))
        {
            if (call.World.Find<Neighbour>(place.Member) is { } neighbour && PointsOf(neighbour.Number, start, call.Now, call.Content) is > 0 and var points)
                call.World.Enter(list, place.Member, points);
        }
        return list;
    }

    public static void Enter(Player player, EventRun run, Call call) => call.World.Enter(ListOf(player.ProfileSeen.Shard, run.Start), player.Uid, run.Points);

    /// <summary>The player's rank in a past week. The neighbours' points are computed once more for its end.</summary>
    public static int PlaceAtEndOf(EventRun run, Call call)
    {
        var shard = call.Player.Profile.Shard;
        var neighbours = call.World.Survey(Standings.In(shard, Standing.Neighbours))
            .Select(x => call.World.See<Neighbour>(x.Member)).OfType<Neighbour>().ToArray();
        var players = call.World.Top(ListOf(shard, run.Start), int.MaxValue).Where(x => !call.World.IsNeighbour(x.Member));
        return 1 + neighbours.Count(x => PointsOf(x.Number, run.Start, run.Start + SecondsPerWeek, call.Content) > run.Points)
            + players.Count(x => x.Value > run.Points);
    }

    private static string ListOf(int shard, long start) => Standings.In(shard, Standing.Event, $"{start}");

    /// <summary>
    /// Keeps this week's list, and last week's for all who haven't been told yet how it ended. After a change of the clock, the true ones may be later or much
    /// earlier, so the latest two always stay.
    /// </summary>
    private static void ForgetOthers(int shard, long start, World world)
    {
        var beginning = $"{Standings.In(shard, Standing.Event)} ";
        var starts = world.ListsFrom(beginning).Select(x => long.Parse(x[beginning.Length..], CultureInfo.InvariantCulture))
            .Append(start).Distinct().OrderDescending();
        foreach (var old in starts.Skip(2).Where(x => x < start - SecondsPerWeek))
        {
            var list = ListOf(shard, old);
            foreach (var place in world.Top(list, int.MaxValue))
                world.Leave(list, place.Member);
        }
    }

    /// <summary>A neighbour's points for whole fights. Each neighbour begins at a different time, and has good and bad weeks.</summary>
    /// <param name="start">The beginning of the list's week.</param>
    private static long PointsOf(int number, long start, long at, WorldContent content)
    {
        var rules = content.Events;
        var luck = (int)(start / SecondsPerWeek) * content.Neighbours.PeoplePerShard + number;
        var late = luck * 7919L % 36_000;
        var points = (at - start - late) / (double)Constants.SECONDS_IN_DAY * rules.NeighbourPointsPerDay * content.Neighbours.ShareOf(luck);
        return Math.Max(0, (long)points / Tables.EVENT_POINTS_PER_FLOOR * Tables.EVENT_POINTS_PER_FLOOR);
    }
}
