using System.Diagnostics.CodeAnalysis;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class NetworkCacheTimestampService
{
    /// <exception cref="ArgumentException">The request is registered already.</exception>
    public void AddRefreshTimestampNetworkRequest<REQ, RES>(REQ request, FetchFromCacheExternal<REQ, RES> lookup, UpdateCacheExternal<RES> store)
        where REQ : GameRequest where RES : GameResponse, new()
    {
        var identifier = request.GetCacheIdentifier();
        backgroundRequesters.Add(identifier, (request, SendAsync));
        networkCache.AddExternalServiceGetCache(request, lookup);
        networkCache.AddExternalServiceSetCache(request, store);

        async Task SendAsync()
        {
            try
            {
                await networkService.Do(request).ResponseHandling(ResponseHandling.None).FetchAsync<RES>();
            }
            catch (Exception e) when (e is not OperationCanceledException)
            {
                logger.LogError(nameof(NetworkCacheTimestampService), $"Exception thrown while refreshing cache for: \"{identifier}\". Exception: {e}");
            }
            finally
            {
                waitingOnCachedResponse.Remove(identifier);
            }
        }
    }

    /// <summary>Takes the place of an earlier registration.</summary>
    public void AddCustomRefreshTimestampNetworkRequestCallback<REQ, RES>(
        REQ request, FetchFromCacheExternal<REQ, RES> lookup, UpdateCacheExternal<RES> store, Func<Task> refresh)
        where REQ : GameRequest where RES : GameResponse
    {
        networkCache.RemoveExternalServiceGetCache(request);
        networkCache.RemoveExternalServiceSetCache(request);
        backgroundRequesters[request.GetCacheIdentifier()] = (request, refresh);
        networkCache.AddExternalServiceGetCache(request, lookup);
        networkCache.AddExternalServiceSetCache(request, store);
    }

    public void RemoveRefreshTimestampNetworkRequest<REQ, RES>(REQ request) where REQ : GameRequest where RES : GameResponse =>
        backgroundRequesters.Remove(request.GetCacheIdentifier());

    /// <param name="doRequest">Calls at once with what is known and valid, else asks the server.</param>
    public void AddListener<REQ, RES>(REQ request, RequestCallback<RES> callback, bool doRequest = false) where REQ : GameRequest where RES : GameResponse
    {
        var identifier = request.GetCacheIdentifier();
        listeners[identifier] = Delegate.Combine(listeners.GetValueOrDefault(identifier), callback);
        if (!doRequest)
            return;
        if (TryGetValidCache<REQ, RES>(request, CurrentUtx, out var response))
            callback(response);
        else
            Refresh(request, forced: false);
    }

    public void RemoveListener<RES>(string identifier, RequestCallback<RES> callback) where RES : GameResponse =>
        listeners[identifier] = Delegate.Remove(listeners.GetValueOrDefault(identifier), callback);

    public void RemoveListener<REQ, RES>(REQ request, RequestCallback<RES> callback) where REQ : GameRequest where RES : GameResponse =>
        RemoveListener(request.GetCacheIdentifier(), callback);

    public bool TryGetValidCache<REQ, RES>(REQ request, long time, [NotNullWhen(true)] out RES? response) where REQ : GameRequest where RES : GameResponse
    {
        var identifier = request.GetCacheIdentifier();
        response = ContainsCache(identifier, time) ? GetLatest<RES>(identifier) : null;
        return response is not null;
    }

    public bool CacheValid<REQ>(REQ request) where REQ : GameRequest => CacheValid(request.GetCacheIdentifier());

    /// <summary>The last answer, out of date or not.</summary>
    public RES? GetLatest<RES>(string identifier) where RES : GameResponse => cachedResponses.GetValueOrDefault(identifier).Response as RES;

    public RES? GetLatest<REQ, RES>(REQ request) where REQ : GameRequest where RES : GameResponse => GetLatest<RES>(request.GetCacheIdentifier());

    public bool TryGetTimestamp<REQ>(REQ request, out long expiry) where REQ : GameRequest => TryGetTimestamp(request.GetCacheIdentifier(), out expiry);

    public bool IsWaitingOnCachedResponse<REQ>(REQ request) where REQ : GameRequest => IsWaitingOnCachedResponse(request.GetCacheIdentifier());

    public void ForceCacheInvalidation<REQ>(REQ request) where REQ : GameRequest => ForceCacheInvalidation(request.GetCacheIdentifier());

    public Task RefreshAsync<REQ>(REQ request, bool forced) where REQ : GameRequest => RefreshAsync(request.GetCacheIdentifier(), forced);

    public void Refresh<REQ>(REQ request, bool forced) where REQ : GameRequest => RefreshAsync(request, forced).Forget();

    /// <summary>Keeps a good answer until the given time, or for six hours without one; false for a refusal, after which the list is due.</summary>
    public bool SetCacheNotifyListenersAndRunRefresh<RES>(string identifier, RES response, long expiry) where RES : GameResponse
    {
        waitingOnCachedResponse.Remove(identifier);
        randomizedBackgroundTime.Remove(identifier);
        if (response.IsErroredOrMaintenance)
        {
            // Only lists with an entry are asked for again.
            cachedResponses.TryAdd(identifier, default);
            return false;
        }
        Store(identifier, response, expiry == 0 ? CurrentUtx + DefaultLifetime : expiry);
        return true;
    }
}
