using System.Threading.RateLimiting;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Limits the requests of each player and the number of new accounts, so that nobody can block the server.</summary>
/// <param name="newAccounts">Accounts that can be created at once.</param>
internal sealed class Limits(int newAccounts) : IDisposable
{
    private const int MostRunning = 4;
    private const int MostWaiting = 1000;

    /// <summary>By user id, for players with open requests. Requests without a session aren't limited: they are refused quickly.</summary>
    private readonly Dictionary<string, Line> lines = [];

    /// <summary>After the first ones, ten a minute.</summary>
    private readonly TokenBucketRateLimiter newcomers = new(new() { TokenLimit = newAccounts, TokensPerPeriod = 10, ReplenishmentPeriod = TimeSpan.FromMinutes(1) });

    /// <returns>Dispose it when the request is answered. Null if there are too many requests.</returns>
    public async ValueTask<IDisposable?> TakeTurnAsync(GameRequest request, WorldKey key)
    {
        if (request is CreateRequest)
            return await newcomers.AcquireAsync() is { IsAcquired: true } welcome ? welcome : null;
        if (Find(key.ReadPass(Passes.Session, request.Session, CommonUtils.UnixTimeSeconds())?.Uid ?? "") is not { } line)
            return null;
        await line.Turns.WaitAsync();
        return line;
    }

    public void Dispose() => newcomers.Dispose();

    private Line? Find(string uid)
    {
        if (uid.Length == 0)
            return new(this, uid);
        lock (lines)
        {
            if (!lines.TryGetValue(uid, out var line))
                lines.Add(uid, line = new(this, uid));
            if (line.Length == MostRunning + MostWaiting)
                return null;
            line.Length++;
            return line;
        }
    }

    private void Leave(Line line)
    {
        line.Turns.Release();
        lock (lines)
        {
            if (--line.Length == 0)
                lines.Remove(line.Uid);
        }
    }

    /// <summary>One player's requests: some run, the others wait.</summary>
    private sealed class Line(Limits limits, string uid) : IDisposable
    {
        public string Uid => uid;
        public SemaphoreSlim Turns { get; } = new(MostRunning);

        /// <summary>All requests, running and waiting.</summary>
        public int Length { get; set; }

        /// <summary>Called when a request is answered.</summary>
        public void Dispose() => limits.Leave(this);
    }
}
