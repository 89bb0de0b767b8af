using System.Collections.Concurrent;

namespace Nightlore.Server;

/// <summary>Knows which answers the file keeps for repetitions: of each player, the latest. Almost every call is new, and needn't look for its answer there.</summary>
internal sealed class KeptAnswers
{
    /// <summary>Nobody asks for an answer again after so many later ones: a game has a handful of calls open, and waits for them.</summary>
    private const int PerPlayer = 24;

    /// <summary>Of an answer that is just being written.</summary>
    private const long NotYet = long.MaxValue;

    private const int FewPlayers = 100_000;

    private readonly ConcurrentDictionary<string, List<(int Name, long Order)>> players = [];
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
            if (latest.Count > 2 * PerPlayer && latest.FindIndex(static x => x.Order == NotYet) is >= 0 and var lost)
                latest.RemoveAt(lost);
            latest.Add((NameOf(caller, call), NotYet));
        }
    }

    /// <summary>Once it is stored.</summary>
    /// <returns>The change that told an answer for which nobody will ask any more.</returns>
    public long? Count(string caller, string call, long order)
    {
        var latest = players.GetOrAdd(PlayerOf(caller), static _ => []);
        lock (latest)
        {
            latest.Remove((NameOf(caller, call), NotYet));
            latest.Add((NameOf(caller, call), order));
            if (latest.Count(static x => x.Order != NotYet) <= PerPlayer)
                return null;
            var oldest = latest.FindIndex(static x => x.Order != NotYet);
            var outlived = latest[oldest].Order;
            latest.RemoveAt(oldest);
            return outlived;
        }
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
