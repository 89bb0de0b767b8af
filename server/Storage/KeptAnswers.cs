using System.Collections.Concurrent;

namespace Nightlore.Server;

/// <summary>Knows which answers are stored for repeated calls, so that new calls needn't search the file. The latest of each player are kept.</summary>
internal sealed class KeptAnswers
{
    /// <summary>Answers that are kept of each player. A game has only a few open calls...</summary>
    private const int PerPlayer = 24;

    /// <summary>...but a second device of the same player may send others before the first one repeats its call.</summary>
    private const long SecondsKept = 300;
    private const int MostPerPlayer = 100;

    /// <summary>For answers that are being written.</summary>
    private const long NotYet = long.MaxValue;

    private const int FewPlayers = 100_000;

    private readonly ConcurrentDictionary<string, List<(int Name, long Order, long At)>> players = [];
    private int mostPlayers = FewPlayers;

    /// <returns>False if there is certainly no answer.</returns>
    public bool MayHold(string caller, string call)
    {
        if (!players.TryGetValue(PlayerOf(caller), out var latest))
            return false;
        lock (latest)
            return latest.Exists(x => x.Name == NameOf(caller, call));
    }

    /// <summary>Called before the answer becomes visible in the file.</summary>
    public void Expect(string caller, string call)
    {
        var latest = players.GetOrAdd(PlayerOf(caller), static _ => []);
        lock (latest)
        {
            // Removes answers whose commit has failed.
            if (latest.Count(static x => x.Order == NotYet) > PerPlayer)
                latest.RemoveAt(latest.FindIndex(static x => x.Order == NotYet));
            latest.Add((NameOf(caller, call), NotYet, 0));
        }
    }

    /// <summary>Called after the commit.</summary>
    /// <returns>Numbers of the answers that can be deleted.</returns>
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

    /// <param name="last">All answers up to this change were deleted.</param>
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
