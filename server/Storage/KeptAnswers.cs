using System.Collections.Concurrent;

namespace Nightlore.Server;

/// <summary>Knows which answers the file keeps for repetitions: of each player, the latest. Almost every call is new, and needn't look for its answer there.</summary>
internal sealed class KeptAnswers
{
    /// <summary>A game has a handful of calls open, and waits for them...</summary>
    private const int PerPlayer = 24;

    /// <summary>...but somebody may play on a second device meanwhile, until the first one asks again.</summary>
    private const long SecondsKept = 300;
    private const int MostPerPlayer = 100;

    /// <summary>Of an answer that is just being written.</summary>
    private const long NotYet = long.MaxValue;

    private const int FewPlayers = 100_000;

    private readonly ConcurrentDictionary<string, List<(int Name, long Order, long At)>> players = [];
    private int mostPlayers = FewPlayers;

    /// <returns>Whether it is worth a look. At times there is nothing all the same.</returns>
    public bool MayHold(string caller, string call)
    {
        if (!players.TryGetValue(PlayerOf(caller), out var latest))
            return false;
        lock (latest)
            return latest.Exists(x => x.Name == NameOf(caller, call));
    }

    /// <summary>Before anybody can see it in the file.</summary>
    public void Expect(string caller, string call)
    {
        var latest = players.GetOrAdd(PlayerOf(caller), static _ => []);
        lock (latest)
        {
            // Those that could not be stored are never counted.
            if (latest.Count(static x => x.Order == NotYet) > PerPlayer)
                latest.RemoveAt(latest.FindIndex(static x => x.Order == NotYet));
            latest.Add((NameOf(caller, call), NotYet, 0));
        }
    }

    /// <summary>Once it is stored.</summary>
    /// <returns>The changes that told answers for which nobody will ask any more.</returns>
    public IEnumerable<long> Count(string caller, string call, long order, long at)
    {
        var latest = players.GetOrAdd(PlayerOf(caller), static _ => []);
        List<long>? outlived = null;
        lock (latest)
        {
            latest.Remove((NameOf(caller, call), NotYet, 0));
            latest.Add((NameOf(caller, call), order, at));
            for (var count = latest.Count(static x => x.Order != NotYet); count > PerPlayer; count--)
            {
                var oldest = latest.FindIndex(static x => x.Order != NotYet);
                if (count <= MostPerPlayer && Math.Abs(at - latest[oldest].At) < SecondsKept)
                    break;
                (outlived ??= []).Add(latest[oldest].Order);
                latest.RemoveAt(oldest);
            }
        }
        return outlived ?? Enumerable.Empty<long>();
    }

    /// <param name="last">Up to this change, all answers are gone from the file.</param>
    public void Forget(long last)
    {
        if (players.Count < mostPlayers)
            return;
        foreach (var (player, latest) in players)
        {
            lock (latest)
            {
                if (latest.TrueForAll(x => x.Order <= last))
                    players.TryRemove(player, out _);
            }
        }
        mostPlayers = Math.Max(FewPlayers, 2 * players.Count);
    }

    private static string PlayerOf(string caller) => caller.Split(' ')[0];

    private static int NameOf(string caller, string call) => HashCode.Combine(caller, call);
}
