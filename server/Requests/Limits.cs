using System.Threading.RateLimiting;

namespace Nightlore.Server;

/// <summary>Limits the requests of each caller and the number of new players, so that nobody can block the server.</summary>
/// <param name="newAccounts">Accounts that can be created at once.</param>
internal sealed class Limits(int newAccounts) : IDisposable
{
    private static readonly ConcurrencyLimiterOptions eachCaller = new() { PermitLimit = 4, QueueLimit = 1000 };

    private readonly PartitionedRateLimiter<string?> callers = PartitionedRateLimiter.Create<string?, string>(
        static x => x is null ? RateLimitPartition.GetNoLimiter("") : RateLimitPartition.GetConcurrencyLimiter(x, static _ => eachCaller));

    /// <summary>After the first ones, ten a minute.</summary>
    private readonly TokenBucketRateLimiter newcomers =
        new(new() { TokenLimit = newAccounts, TokensPerPeriod = 10, ReplenishmentPeriod = TimeSpan.FromMinutes(1) });

    /// <param name="caller">Whose session or code the request certainly has. Null for all others: they wait for nobody, and are refused quickly.</param>
    /// <returns>Dispose it when the answer is known. Null if there are too many requests.</returns>
    public async ValueTask<IDisposable?> TakeTurnAsync(string? caller)
    {
        var turn = await callers.AcquireAsync(caller);
        return turn.IsAcquired ? turn : null;
    }

    /// <summary>Takes a newcomer's place.</summary>
    /// <returns>False if there is none.</returns>
    public bool Welcome()
    {
        using var place = newcomers.AttemptAcquire();
        return place.IsAcquired;
    }

    public void Dispose()
    {
        callers.Dispose();
        newcomers.Dispose();
    }
}
