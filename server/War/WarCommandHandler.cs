/*
 * Carries out players' war orders and serves the prepared names and scores. An order brings the
 * stored war up to date, is applied, and is then saved; reading the cache leaves the war alone.
 */
using Duskmere;

namespace Nightlore.Server;

internal sealed class WarCommandHandler : RequestHandler<WarCommandRequest, WarCommandResponse>
{
    public override WarCommandResponse Answer(WarCommandRequest request, Call call)
    {
        if (request.GetClusterWars)
            return ClusterWars.Describe(call);
        var war = Find(request.Instance, call);
        // Fallen-due events come first, or the order would meet a phase that has already ended.
        var hasHappened = war.CatchUp();
        try
        {
            war.Order(request, call.Player);
        }
        catch (Refusal) when (!hasHappened)
        {
            // PutBack is meant for an unchanged record, hence the filter on hasHappened.
            war.PutBack();
            throw;
        }
        war.Save();
        return new();
    }

    private static War Find(string? instance, Call call)
    {
        try
        {
            WarConstants.ValidateWarInstance(instance ?? "", call.Content.Shards.ToDictionary(), call.Content.Clusters.ToDictionary());
        }
        catch (Exception e) when (e is ArgumentException or FormatException or OverflowException)
        {
            // A malformed name gets the same refusal as a war that isn't stored.
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        }
        return War.Find(instance!, call) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
    }
}

/// <summary>Answers everybody with the data that <see cref="WarNews"/> has prepared.</summary>
internal sealed class WarCacheHandler : RequestHandler<WarCacheRequest, WarCacheResponse>
{
    /// <summary>
    /// Sends the bytes as last stored, without catching up; an empty name and a missing cache are
    /// refused alike.
    /// </summary>
    public override WarCacheResponse Answer(WarCacheRequest request, Call call) =>
        request.Instance is { Length: > 0 } instance && call.World.See<WarCache>(instance) is { } cache
            ? new() { CosmeticsCompressed = cache.Cosmetics, CachedDataCompressed = cache.Data }
            : throw new Refusal(APIExceptionConstants.NOT_FOUND);
}
