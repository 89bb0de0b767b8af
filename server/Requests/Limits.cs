using System.Threading.RateLimiting;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What one player may ask at a time, and how many new ones may come: nobody takes the world from the others.</summary>
/// <param name="newAccounts">How many may come at once.</param>
internal sealed class Limits(int newAccounts) : IDisposable
{
    private const int MostRunning = 4;
    private const int MostWaiting = 1000;

    /// <summary>By user id. Who has no session is refused soon enough.</summary>
    private readonly PartitionedRateLimiter<string> running = PartitionedRateLimiter.Create<string, string>(static uid => uid.Length == 0
        ? RateLimitPartition.GetNoLimiter(uid)
        : RateLimitPartition.GetConcurrencyLimiter(uid, static _ => new() { PermitLimit = MostRunning, QueueLimit = MostWaiting, QueueProcessingOrder = QueueProcessingOrder.OldestFirst }));

    /// <summary>After those who come at once, some fourteen thousand a day.</summary>
    private readonly TokenBucketRateLimiter newcomers = new(new() { TokenLimit = newAccounts, TokensPerPeriod = 10, ReplenishmentPeriod = TimeSpan.FromMinutes(1) });

    /// <returns>Dispose it when the request is answered. If it wasn't acquired, there are too many.</returns>
    public ValueTask<RateLimitLease> TakeTurnAsync(GameRequest request, WorldKey key) => request is CreateRequest
        ? newcomers.AcquireAsync()
        : running.AcquireAsync(key.ReadPass(Passes.Session, request.Session, CommonUtils.UnixTimeSeconds())?.Uid ?? "");

    public void Dispose()
    {
        running.Dispose();
        newcomers.Dispose();
    }
}
