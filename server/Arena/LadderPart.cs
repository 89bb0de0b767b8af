using Duskmere;

namespace Nightlore.Server;

/// <summary>Some of a ladder, in their order. A long one is gone through part by part, each a job of its own: nobody waits for all of it.</summary>
internal sealed class LadderPart
{
    private const string Parts = "ladders";
    private const int Size = 50;

    /// <summary>More are not made up for, whether nobody played or a clock was ahead.</summary>
    private const int MostNights = 7;

    /// <summary>The name of the ladder.</summary>
    public string List { get; set; } = "";
    public int Shard { get; set; }

    /// <summary>From 1.</summary>
    public int FirstRank { get; set; }
    public List<string> Members { get; set; } = [];

    /// <summary>When all of it was due.</summary>
    public long Due { get; set; }

    /// <summary>The days for which it is paid.</summary>
    public List<long> Nights { get; set; } = [];

    public static void Plan<T>(string list, int shard, long due, List<long> nights, Call call)
        where T : Job
    {
        foreach (var (index, part) in call.World.Survey(list).Chunk(Size).Index())
        {
            var id = Player.CreateId();
            call.World.Store(Parts, new LadderPart { List = list, Shard = shard, FirstRank = index * Size + 1, Members = [.. part.Select(static x => x.Member)], Due = due, Nights = nights }, id);
            call.World.Plan<T>(id, call.Now);
        }
    }

    /// <summary>Each part is taken once.</summary>
    public static IEnumerable<(int Rank, string Uid, LadderPart Part)> Take(string id, World world)
    {
        if (world.Find<LadderPart>(Parts, id) is not { } part)
            return [];
        world.Delete<LadderPart>(Parts, id);
        return part.Members.Select((x, i) => (part.FirstRank + i, x, part));
    }

    /// <summary>The nights since then. Each counts once, also when the clock is set back and it comes again.</summary>
    /// <param name="of">What they are counted for.</param>
    public static List<long> CountNights(string of, int shard, long due, Call call)
    {
        var counted = call.World.Get<Tally>(of, $"{shard}");
        var last = call.Content.DayOn(shard, due) + (call.Now - due) / Constants.SECONDS_IN_DAY;
        var nights = new List<long>();
        for (var night = Math.Max(call.Content.DayOn(shard, due), last - MostNights + 1); night <= last; night++)
        {
            if (counted.Days.ContainsKey(night))
                continue;
            counted.Add(1, night);
            nights.Add(night);
        }
        call.World.Store(of, counted, $"{shard}");
        return nights;
    }
}
