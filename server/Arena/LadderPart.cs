using Duskmere;

namespace Nightlore.Server;

/// <summary>Fifty places of a ladder. A job for all its players is split into parts, so that each is a short transaction.</summary>
internal sealed class LadderPart
{
    private const string Parts = "ladders";
    private const int Size = 50;

    /// <summary>The most nights that are paid later, after days without a server or with a wrong clock.</summary>
    private const int MostNights = 7;

    /// <summary>The name of the ladder.</summary>
    public string List { get; set; } = "";
    public int Shard { get; set; }

    /// <summary>From 1.</summary>
    public int FirstRank { get; set; }
    public List<string> Members { get; set; } = [];

    /// <summary>When the whole job was due.</summary>
    public long Due { get; set; }

    /// <summary>The days for which it is paid.</summary>
    public List<long> Nights { get; set; } = [];

    public static void Plan<T>(string list, int shard, long due, List<long> nights, Call call)
        where T : Job
    {
        foreach (var (index, part) in call.World.Survey(list).Chunk(Size).Index())
        {
            var id = Player.CreateId();
            call.World.Store(Parts, new LadderPart
            {
                List = list, Shard = shard, FirstRank = index * Size + 1,
                Members = [.. part.Select(static x => x.Member)], Due = due, Nights = nights
            }, id);
            // Prizes that a server makes up for come before what happened later.
            call.World.Plan<T>(id, due);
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

    /// <summary>The nights since the last payment. Each counts once, even if the clock is set back.</summary>
    /// <param name="of">The job that counts them.</param>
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
