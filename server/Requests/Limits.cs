using System.Threading.RateLimiting;

namespace Nightlore.Server;

/// <summary>Limits the requests of each caller and the number of new players, so that nobody can block the server.</summary>
/// <param name="newAccounts">Accounts that can be created at once.</param>
internal sealed class Limits(int newAccounts) : IDisposable
{
    private const int MostRunning = 4;
    private const int MostWaiting = 1000;

    /// <summary>By caller, for those with open requests.</summary>
    private readonly Dictionary<string, Line> lines = [];

    /// <summary>After the first ones, ten a minute.</summary>
    private readonly TokenBucketRateLimiter newcomers =
        new(new() { TokenLimit = newAccounts, TokensPerPeriod = 10, ReplenishmentPeriod = TimeSpan.FromMinutes(1) });

    /// <param name="caller">Whose session or code the request certainly has. Null for all others: they wait for nobody, and are refused quickly.</param>
    /// <returns>Dispose it when the answer is known. Null if there are too many requests.</returns>
    public async ValueTask<IDisposable?> TakeTurnAsync(string? caller)
    {
        if (Find(caller) is not { } line)
            return null;
        await line.Turns.WaitAsync();
        return line;
    }

    /// <summary>Takes a newcomer's place.</summary>
    /// <returns>False if there is none.</returns>
    public bool Welcome()
    {
        using var place = newcomers.AttemptAcquire();
        return place.IsAcquired;
    }

    public void Dispose() => newcomers.Dispose();

    private Line? Find(string? caller)
    {
        if (caller is null)
            return new(this, "");
        lock (lines)
        {
            if (!lines.TryGetValue(caller, out var line))
                lines.Add(caller, line = new(this, caller));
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
                lines.Remove(line.Caller);
        }
    }

    /// <summary>One caller's requests: some run, the others wait.</summary>
    private sealed class Line(Limits limits, string caller) : IDisposable
    {
        public string Caller => caller;
        public SemaphoreSlim Turns { get; } = new(MostRunning);

        /// <summary>All requests, running and waiting.</summary>
        public int Length { get; set; }

        /// <summary>Called when a request is answered.</summary>
        public void Dispose() => limits.Leave(this);
    }
}
