using System.Diagnostics.CodeAnalysis;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Keeps the lists that change rarely until the time that the server gave with them, passes every new one to its listeners, and fetches
/// them again in the background. At each daily reset of the player's shard it logs the player in again.
/// </summary>
[GameService]
public sealed partial class NetworkCacheTimestampService(
    NetworkService networkService, NetworkCache networkCache, TimeService timeService, ShardService shardService, ILogger logger) : ITickable
{
    private const float refreshInterval = 2;
    private const long DefaultLifetime = 6 * 3600;
    private const int LongestDelay = 30;

    /// <summary>A clock that is set back by fewer seconds than this changes nothing.</summary>
    private const int SecondsSetBack = 60;
    private const int FirstWaitForServersDay = 10;
    private const double FirstPause = 2;
    private const int LongestPause = 300;

    private readonly Host host = Host.Current;
    private readonly Dictionary<string, (GameResponse? Response, long Expiry)> cachedResponses = [];
    private readonly Dictionary<string, int> cachedVersions = [];
    private readonly Dictionary<string, Task> waitingOnCachedResponse = [];
    private readonly Dictionary<string, Delegate?> listeners = [];
    private readonly Dictionary<string, (GameRequest Request, Func<Task> Refresh)> backgroundRequesters = [];
    private readonly Dictionary<string, long> randomizedBackgroundTime = [];
    private readonly List<string> toRemoveAndRefresh = [];
    private readonly Dictionary<string, (double Pause, double Until)> pauses = [];
    private (int Shard, long Next) loginCachedRefresh;
    private int waitForServersDay = FirstWaitForServersDay;
    private long lastLook;
    private float elapsed;

    /// <summary>Stops the background refresh.</summary>
    public bool WillBeTimeTravelling { get; set; }

    public IReadOnlyDictionary<string, (GameResponse? Response, long Expiry)> CachedResponses => cachedResponses;

    public long CurrentUtx => timeService.NowUTX;

    /// <summary>Once, after the first login.</summary>
    public Task InitializeAfterLoginAndSync()
    {
        Add<BannersRequest, BannersResponse>(NetworkCacheUtility.BannersRequest, static x => x.Refresh);
        Add<RelationshipsRequest, RelationshipsResponse>(NetworkCacheUtility.RelationshipsRequest, static x => x.Refresh);
        Add<EventsRequest, EventsResponse>(NetworkCacheUtility.EventsRequest, static x => x.Refresh);
        Add<MissionsRequest, MissionsResponse>(NetworkCacheUtility.MissionsRequest, static x => x.Refresh);
        Add<ExchangeShopRequest, ExchangeShopResponse>(NetworkCacheUtility.ExchangeShopRequest, static x => x.Refresh);
        Add<SpecialsRequest, SpecialsResponse>(NetworkCacheUtility.SpecialsRequest, static x => x.Refresh);
        return Task.CompletedTask;

        void Add<REQ, RES>(REQ request, Func<RES, long> refreshOf) where REQ : GameRequest where RES : GameResponse, new() =>
            AddRefreshTimestampNetworkRequest<REQ, RES>(
                request,
                (REQ asked, [NotNullWhen(true)] out RES? response) => TryGetValidCache(asked, CurrentUtx, out response),
                (identifier, response) => SetCacheNotifyListenersAndRunRefresh(identifier, response, refreshOf(response)));
    }

    /// <summary>Once, when the game starts: from then on the login is renewed at every daily reset.</summary>
    public Task AddLoginMidnightRefreshAsync(int shard)
    {
        var request = new LoginRequest();
        var identifier = request.GetCacheIdentifier();
        loginCachedRefresh = (shard, shardService.UtxOfNextShardReset(shard));
        cachedResponses[identifier] = (null, loginCachedRefresh.Next);
        IncreaseCacheVersion(identifier);
        AddCustomRefreshTimestampNetworkRequestCallback<LoginRequest, LoginResponse>(
            request, NeverAnswer, HandleSetLoginCache, () => networkService.LoginAsync(customize: static x => x.ResponseHandling(ResponseHandling.None)));
        return Task.CompletedTask;

        static bool NeverAnswer(LoginRequest asked, [NotNullWhen(true)] out LoginResponse? response)
        {
            response = null;
            return false;
        }
    }

    public void Tick()
    {
        elapsed += host.Time.Delta;
        if (elapsed < refreshInterval)
            return;
        elapsed = 0;
        if (WillBeTimeTravelling || string.IsNullOrEmpty(networkService.Session) || networkService.ReloginTask is not null
            || cachedResponses.Count == 0 || waitingOnCachedResponse.Count > 0)
            return;

        var now = CurrentUtx;
        if (now < lastLook - SecondsSetBack)
            BeginAnew();
        lastLook = now;
        if (GetMinUtxFromCache(includeRandomizedTimes: true) >= now)
            return;
        toRemoveAndRefresh.Clear();
        GetAllRequestTypesNeedingRefresh(now, toRemoveAndRefresh);
        if (toRemoveAndRefresh.Count > 0)
            RefreshListAsync(toRemoveAndRefresh).Forget();
    }

    public bool CacheValid(string identifier) => ContainsCache(identifier, CurrentUtx);

    public bool ContainsCache(string identifier, long time) =>
        cachedResponses.TryGetValue(identifier, out var entry) && entry.Expiry > 0 && entry.Expiry > time;

    /// <summary>The entry's end, whether it has passed or not.</summary>
    public bool TryGetTimestamp(string identifier, out long expiry)
    {
        var isKnown = cachedResponses.TryGetValue(identifier, out var entry);
        expiry = entry.Expiry;
        return isKnown;
    }

    public void ForceCacheInvalidation(string identifier)
    {
        if (cachedResponses.TryGetValue(identifier, out var entry))
            cachedResponses[identifier] = (entry.Response, 0);
    }

    public bool IsWaitingOnCachedResponse(string identifier) => waitingOnCachedResponse.ContainsKey(identifier);

    public void IncreaseCacheVersion(string identifier) => cachedVersions[identifier] = GetCacheVersion(identifier) + 1;

    /// <summary>How often the answer was replaced.</summary>
    public int GetCacheVersion(string identifier) => cachedVersions.GetValueOrDefault(identifier);

    public bool HasListeners(string identifier) => listeners.GetValueOrDefault(identifier) is not null;

    public void RefreshAll(bool forced) => RefreshAllAsync(forced).Forget();

    public Task RefreshAllAsync(bool forced) => Task.WhenAll(backgroundRequesters.Keys.ToArray().Select(x => RefreshAsync(x, forced)));

    /// <summary>Fetches anew what is out of date; forced, whatever it is.</summary>
    public async Task RefreshAsync(string identifier, bool forced)
    {
        if (waitingOnCachedResponse.TryGetValue(identifier, out var running))
            await running;
        if (!forced && CacheValid(identifier))
            return;
        if (cachedResponses.TryGetValue(identifier, out var entry))
            cachedResponses[identifier] = (entry.Response, CurrentUtx);
        if (!backgroundRequesters.TryGetValue(identifier, out var requester))
            return;

        var refresh = requester.Refresh();
        if (!refresh.IsCompleted)
            waitingOnCachedResponse[identifier] = refresh;
        try
        {
            await refresh;
        }
        finally
        {
            if (waitingOnCachedResponse.GetValueOrDefault(identifier) == refresh)
                waitingOnCachedResponse.Remove(identifier);
        }
    }

    /// <summary>A login goes first and alone: what else is due waits for the next look.</summary>
    public async Task RefreshListAsync(List<string> identifiers, bool forced = false)
    {
        var due = identifiers.ToList();
        if (await DoLoginIfInRefreshListAsync(due))
            return;

        var started = new List<Task>();
        foreach (var identifier in due)
        {
            if (backgroundRequesters.TryGetValue(identifier, out var requester) && !networkService.HasRequestPending(requester.Request.GetType()))
                started.Add(FetchInBackgroundAsync(identifier, requester.Refresh));
        }
        await Task.WhenAll(started);
    }

    public async Task<bool> DoLoginIfInRefreshListAsync(List<string> identifiers)
    {
        var login = identifiers.Find(x => backgroundRequesters.TryGetValue(x, out var requester) && requester.Request is LoginRequest);
        if (login is null || networkService.HasRequestPending<LoginRequest>())
            return false;
        identifiers.Remove(login);
        await FetchInBackgroundAsync(login, backgroundRequesters[login].Refresh);
        return true;
    }

    /// <summary>The earliest time at which something is due; 0 when nothing can be.</summary>
    public long GetMinUtxFromCache(bool includeRandomizedTimes)
    {
        var earliest = long.MaxValue;
        foreach (var (identifier, entry) in cachedResponses)
        {
            if (backgroundRequesters.ContainsKey(identifier))
                earliest = Math.Min(earliest, includeRandomizedTimes ? DueTimeOf(identifier, entry.Expiry) : entry.Expiry);
        }
        return earliest == long.MaxValue ? 0 : earliest;
    }

    /// <summary>Lists with listeners are due at once; all others up to half a minute later, so that not all players ask in the same second.</summary>
    public void GetAllRequestTypesNeedingRefresh(long threshold, List<string> due)
    {
        foreach (var (identifier, entry) in cachedResponses)
        {
            if (DueTimeOf(identifier, entry.Expiry) >= threshold || IsPausing(identifier))
                continue;
            if (HasListeners(identifier) || randomizedBackgroundTime.ContainsKey(identifier))
                due.Add(identifier);
            else
                randomizedBackgroundTime[identifier] = threshold + (int)(host.Random.NextDouble() * LongestDelay);
        }
    }

    /// <summary>The clock was ahead and has been set right. Whatever was to be kept until some time would be kept for as long as that.</summary>
    private void BeginAnew()
    {
        logger.Log("The clock was set back. All lists are asked for anew.");
        networkCache.Forget();
        randomizedBackgroundTime.Clear();
        foreach (var identifier in cachedResponses.Keys.ToArray())
            ForceCacheInvalidation(identifier);
    }

    private long DueTimeOf(string identifier, long expiry) =>
        randomizedBackgroundTime.TryGetValue(identifier, out var later) && later > expiry && !HasListeners(identifier) ? later : expiry;

    private bool IsPausing(string identifier) => pauses.TryGetValue(identifier, out var pause) && host.Time.Seconds < pause.Until;

    /// <summary>
    /// After each failure in a row the next try waits twice as long, and so it does while answers arrive out of date:
    /// this device's clock is ahead of the server's.
    /// </summary>
    private async Task FetchInBackgroundAsync(string identifier, Func<Task> refresh)
    {
        var version = GetCacheVersion(identifier);
        try
        {
            await refresh();
        }
        finally
        {
            if (GetCacheVersion(identifier) != version && CacheValid(identifier))
            {
                pauses.Remove(identifier);
            }
            else
            {
                var pause = pauses.TryGetValue(identifier, out var former) ? Math.Min(former.Pause * 2, LongestPause) : FirstPause * 2;
                pauses[identifier] = (pause, host.Time.Seconds + pause);
            }
        }
    }

    private bool HandleSetLoginCache(string identifier, LoginResponse response)
    {
        waitingOnCachedResponse.Remove(identifier);
        randomizedBackgroundTime.Remove(identifier);
        if (response.IsErroredOrMaintenance || loginCachedRefresh.Next == 0)
            return false;
        loginCachedRefresh.Next = NextLogin(response);
        Store(identifier, response, loginCachedRefresh.Next);
        // Missions count the login. A list that was fetched earlier on the new day doesn't include it.
        ForceCacheInvalidation(NetworkCacheUtility.MissionsRequest);
        return true;
    }

    /// <summary>The day begins when the server says so. Where its clock is behind, its old day may not be over yet, and it is asked ever more rarely.</summary>
    private long NextLogin(LoginResponse response)
    {
        var resets = response.Incidentals.Currency?.Refillables?.Values.Select(static x => x.TimeUntilReset).Where(static x => x > 0).ToArray();
        if (resets is not { Length: > 0 })
            return shardService.UtxOfNextShardReset(loginCachedRefresh.Shard);
        var next = Math.Max(resets.Min(), CurrentUtx + waitForServersDay);
        waitForServersDay = resets.Min() > CurrentUtx ? FirstWaitForServersDay : Math.Min(2 * waitForServersDay, LongestPause);
        return next;
    }

    private void Store<RES>(string identifier, RES response, long expiry) where RES : GameResponse
    {
        cachedResponses[identifier] = (response, expiry);
        IncreaseCacheVersion(identifier);
        Listeners.Tell((RequestCallback<RES>?)listeners.GetValueOrDefault(identifier), response, static (x, news) => x(news), identifier);
    }
}
