using System.Collections.Concurrent;

namespace Nightlore.Server;

/// <summary>
/// Knows which answers are stored for repeated calls, so that new calls needn't search the file, and which of them can be deleted. A call's id is its
/// idempotency key. The latest answers of each player are kept. Calls without a session count for the account that they name.
/// </summary>
/// <param name="mostBytes">Of all answers together.</param>
internal sealed class KeptAnswers(long mostBytes = 1L << 30)
{
    /// <summary>How long answers are kept.</summary>
    public const long SecondsToRemember = 3600;

    /// <summary>Answers that are kept of each player. A game has only a few open calls...</summary>
    private const int PerPlayer = 24;

    /// <summary>...but a second device of the same player may send others before the first one repeats its call.</summary>
    private const long SecondsKept = 300;
    private const int MostPerPlayer = 100;

    /// <summary>Most answers have a thousand bytes. The latest one is kept whatever its length.</summary>
    private const int MostBytesPerPlayer = 1 << 19;

    /// <summary>For answers that are being written.</summary>
    private const long Pending = long.MaxValue;

    private const int FewPlayers = 100_000;

    /// <summary>Answers are deleted together, because that touches fewer pages of the file.</summary>
    private const int DeletedTogether = 1000;
    private const int BytesDeletedTogether = 10_000_000;
    private const int Batches = 64;

    private readonly ConcurrentDictionary<string, List<Kept>> players = [];
    private int mostPlayers = FewPlayers;

    /// <summary>All answers in the order of their changes, a minute or less at a time, to delete the oldest together.</summary>
    private readonly List<Batch> batches = [];
    private long bytes;

    /// <summary>Numbers of the answers that are to be deleted.</summary>
    private readonly List<long> expired = [];
    private long expiredBytes;

    private readonly record struct Kept(int Name, long Order, long At, int Bytes);

    private sealed record Batch(long First, long At)
    {
        public long Bytes { get; set; }
    }

    /// <param name="player">Whose answers it is among.</param>
    /// <returns>False if there is certainly no answer.</returns>
    public bool MayContain(string player, string caller, string call)
    {
        // After a restart, nobody knows any more which account a caller without a session has named.
        return MayContain(player) || PlayerOf(caller) is var before && before != player && MayContain(before);

        bool MayContain(string name)
        {
            if (!players.TryGetValue(name, out var latest))
                return false;
            lock (latest)
                return latest.Exists(x => x.Name == NameOf(caller, call));
        }
    }

    /// <summary>Called before the answer becomes visible in the file.</summary>
    public void AddPending(RememberedCall call)
    {
        var latest = players.GetOrAdd(call.Player, static _ => []);
        lock (latest)
        {
            // Removes answers whose commit has failed.
            if (latest.Count(static x => x.Order == Pending) > PerPlayer)
                latest.RemoveAt(latest.FindIndex(static x => x.Order == Pending));
            latest.Add(new(NameOf(call.Caller, call.Id), Pending, 0, 0));
        }
    }

    /// <summary>Called after the commit.</summary>
    public void Add(RememberedCall call, long order) => Add(call.Player, NameOf(call.Caller, call.Id), order, call.At, call.Encrypted.Length);

    /// <summary>Called for each answer in the file at the start.</summary>
    public void Add(string caller, string call, long order, long at, int length) => Add(PlayerOf(caller), NameOf(caller, call), order, at, length);

    /// <returns>Numbers of answers to delete, in the order of the table. None while there are only a few.</returns>
    public long[] TakeExpired()
    {
        if (expired.Count < DeletedTogether && expiredBytes < BytesDeletedTogether)
            return [];
        expired.Sort();
        long[] taken = [.. expired];
        expired.Clear();
        expiredBytes = 0;
        return taken;
    }

    /// <returns>The number of the change up to which all answers can be deleted; null if the oldest may stay.</returns>
    public long? ForgetOldest(long now)
    {
        if (batches.Count < 2 || bytes <= mostBytes && batches[1].At >= now - SecondsToRemember)
            return null;
        bytes -= batches[0].Bytes;
        batches.RemoveAt(0);
        var last = batches[0].First - 1;
        Forget(last);
        return last;
    }

    private void Add(string player, int name, long order, long at, int length)
    {
        if (batches.Count == 0 || at >= batches[^1].At + 60 || batches[^1].Bytes > mostBytes / Batches)
            batches.Add(new(order, at));
        batches[^1].Bytes += length;
        bytes += length;

        var latest = players.GetOrAdd(player, static _ => []);
        lock (latest)
        {
            latest.Remove(new(name, Pending, 0, 0));
            latest.Add(new(name, order, at, length));
            var (count, sum) = (0, 0L);
            foreach (var kept in latest)
            {
                if (kept.Order != Pending)
                    (count, sum) = (count + 1, sum + kept.Bytes);
            }
            for (; count > 1 && (count > PerPlayer || sum > MostBytesPerPlayer); count--)
            {
                var index = latest.FindIndex(static x => x.Order != Pending);
                var oldest = latest[index];
                if (count <= MostPerPlayer && sum <= MostBytesPerPlayer && Math.Abs(at - oldest.At) < SecondsKept)
                    break;
                expired.Add(oldest.Order);
                expiredBytes += oldest.Bytes;
                latest.RemoveAt(index);
                sum -= oldest.Bytes;
                if (batches.FindLast(x => x.First <= oldest.Order) is { } batch)
                {
                    batch.Bytes -= oldest.Bytes;
                    bytes -= oldest.Bytes;
                }
            }
        }
    }

    /// <param name="last">All answers up to this change were deleted.</param>
    private void Forget(long last)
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

    /// <summary>The player of a session. Without one, the caller is only known by the request.</summary>
    private static string PlayerOf(string caller) => caller.Split(' ')[0];

    private static int NameOf(string caller, string call) => HashCode.Combine(caller, call);
}
