using System.Diagnostics.CodeAnalysis;
using Brindle;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Remembers what answers contained about players, guilds, items and packages, and answers requests for them without the server. For all other
/// requests services may install hooks of their own.
/// </summary>
public sealed partial class NetworkCache
{
    private const long Lifetime = 300;

    private readonly IncidentalService incidentalService;
    private readonly ILogger logger;
    private readonly CachedItems<MonsterInstance> cachedMobs = new();
    private readonly CachedItems<PostCardInstance> cachedPostCards = new();
    private readonly CachedItems<SpiritInstance> cachedSpirits = new();
    private readonly CachedItems<AccessoryInstance> cachedAccessories = new();
    private readonly CachedItems<SubAccessoryInstance> cachedSubAccessories = new();
    private readonly Dictionary<string, (UserDataIncidental Row, long Expiry)> cachedUsers = [];
    private readonly Dictionary<string, (long Power, long Expiry)> cachedUserPowers = [];
    private readonly Dictionary<string, (Dictionary<string, long> Powers, long Expiry)> cachedUserMobPowers = [];
    private readonly Dictionary<string, (int Count, long Expiry)> cachedUserOwnedCharactersCount = [];
    private readonly Dictionary<string, (GuildIncidental Row, long Expiry)> cachedGuilds = [];
    private readonly Dictionary<string, PackagePayout> cachedPackages = [];
    private readonly Dictionary<string, Delegate> externalCacheHandlers = [];
    private readonly Dictionary<string, Delegate> externalCacheUpdaters = [];
    private readonly Dictionary<Type, List<string>> externalCacheKeys = [];
    private string? ownUid;

    public NetworkCache(IncidentalService incidentalService, ILogger logger)
    {
        (this.incidentalService, this.logger) = (incidentalService, logger);
        incidentalService.RegisterListener(CacheCollectionIncidentals);
        incidentalService.RegisterListener(AssignModelCollectionIncidentals);
        incidentalService.RegisterListener(CacheUserIncidentals);
        incidentalService.RegisterListener(CacheGuildIncidentals);
        incidentalService.RegisterListener(CachePackageIncidentals);
    }

    public int PackagesCount => cachedPackages.Count;
    public int UsersCount => cachedUsers.Count;
    public int GuildsCount => cachedGuilds.Count;
    public int UserPowersCount => cachedUserPowers.Count;

    public bool TryFetchFromCache<REQ, RES>(REQ request, [NotNullWhen(true)] out RES? response) where REQ : GameRequest where RES : GameResponse
    {
        GameResponse? built = request switch
        {
            CollectionItemsRequest items => BuildItems(items),
            UserDataRequest users => BuildUsers(users),
            GuildDataRequest guilds => BuildGuilds(guilds),
            PackageRequest packages => BuildPackages(packages),
            _ => TryExternalServiceFetchFromCache<REQ, RES>(request, out var external) ? external : null,
        };
        response = built as RES;
        return response is not null;
    }

    /// <summary>Offers an answer, whatever it holds, to the service that remembers this request.</summary>
    public bool TryUpdateCache<REQ, RES>(REQ request, RES? response) where REQ : GameRequest where RES : GameResponse
    {
        if (response is null)
            return false;
        if (request is LoginRequest { Uid: { } uid } && !response.IsErroredOrMaintenance)
            ownUid = uid;
        return GetExternalCachableIdentifier(request) is { } identifier
            && externalCacheUpdaters.GetValueOrDefault(identifier) is UpdateCacheExternal<RES> update
            && update(identifier, response);
    }

    public void AddExternalServiceGetCache<REQ, RES>(REQ request, FetchFromCacheExternal<REQ, RES> fetch) where REQ : GameRequest where RES : GameResponse =>
        AddHook(externalCacheHandlers, request, fetch);

    public void AddExternalServiceSetCache<REQ, RES>(REQ request, UpdateCacheExternal<RES> update) where REQ : GameRequest where RES : GameResponse =>
        AddHook(externalCacheUpdaters, request, update);

    public void RemoveExternalServiceGetCache<REQ>(REQ request) where REQ : GameRequest => externalCacheHandlers.Remove(request.GetCacheIdentifier());

    public void RemoveExternalServiceSetCache<REQ>(REQ request) where REQ : GameRequest => externalCacheUpdaters.Remove(request.GetCacheIdentifier());

    public string? GetExternalCachableIdentifier<REQ>(REQ request) where REQ : GameRequest =>
        externalCacheKeys.ContainsKey(request.GetType()) ? request.GetCacheIdentifier() : null;

    public bool TryExternalServiceFetchFromCache<REQ, RES>(REQ request, [NotNullWhen(true)] out RES? response) where REQ : GameRequest where RES : GameResponse
    {
        response = null;
        if (GetExternalCachableIdentifier(request) is not { } identifier
            || externalCacheHandlers.GetValueOrDefault(identifier) is not FetchFromCacheExternal<REQ, RES> fetch)
        {
            return false;
        }
        try
        {
            return fetch(request, out response);
        }
        catch (Exception e)
        {
            logger.LogError(nameof(NetworkCache), $"Exception while fetching from cache for {request.GetType().FullName}: {e}");
            response = null;
            return false;
        }
    }

    /// <summary>Forgets what is known of other players. What the player owns comes with every answer.</summary>
    public void Forget()
    {
        cachedUsers.Clear();
        cachedUserPowers.Clear();
        cachedUserMobPowers.Clear();
        cachedUserOwnedCharactersCount.Clear();
        cachedGuilds.Clear();
    }

    private void AddHook(Dictionary<string, Delegate> hooks, GameRequest request, Delegate hook)
    {
        var identifier = request.GetCacheIdentifier();
        hooks.Add(identifier, hook);
        externalCacheKeys.GetOrCreateForCache(request.GetType()).Add(identifier);
    }

    private CollectionItemsResponse? BuildItems(CollectionItemsRequest request)
    {
        var now = CommonUtils.UnixTimeSeconds();
        if (request.FetchAllOwn
            || !cachedMobs.TryGet(request.Mobs, now, out var mobs)
            || !cachedPostCards.TryGet(request.PostCards, now, out var postCards)
            || !cachedSpirits.TryGet(request.Spirits, now, out var spirits)
            || !cachedAccessories.TryGet(request.Accessories, now, out var accessories)
            || !cachedSubAccessories.TryGet(request.SubAccessories, now, out var subAccessories))
            return null;
        return new()
        {
            Incidentals = new() { Mobs = mobs, PostCards = postCards, Spirits = spirits, Accessories = accessories, SubAccessories = subAccessories },
        };
    }

    private UserDataResponse? BuildUsers(UserDataRequest request)
    {
        var now = CommonUtils.UnixTimeSeconds();
        var response = new UserDataResponse { Incidentals = new() { Users = [] } };
        foreach (var id in request.IDs ?? [])
        {
            if (!cachedUsers.TryGetValue(id, out var user) || user.Expiry < now)
                return null;
            response.Incidentals.Users!.Add(user.Row);

            if (request.IncludeTotalPowers)
            {
                if (!cachedUserPowers.TryGetValue(id, out var power) || power.Expiry < now)
                    return null;
                (response.TotalPowers ??= [])[id] = power.Power;
            }
            if (request.IncludeMobPowers)
            {
                if (!cachedUserMobPowers.TryGetValue(id, out var powers) || powers.Expiry < now)
                    return null;
                (response.MobPowers ??= [])[id] = powers.Powers;
            }
            if (request.IncludeOwnedCharactersCount)
            {
                if (!cachedUserOwnedCharactersCount.TryGetValue(id, out var count) || count.Expiry < now)
                    return null;
                (response.OwnedCharactersCount ??= [])[id] = count.Count;
            }
        }
        return response;
    }

    private GuildDataResponse? BuildGuilds(GuildDataRequest request)
    {
        var now = CommonUtils.UnixTimeSeconds();
        var response = new GuildDataResponse { Incidentals = new() { Guilds = [] } };
        foreach (var id in request.IDs ?? [])
        {
            if (!cachedGuilds.TryGetValue(id, out var guild) || guild.Expiry < now || request.IncludeXp && guild.Row.Xp is null)
                return null;
            response.Incidentals.Guilds!.Add(guild.Row);
        }
        return response;
    }

    private PackageResponse? BuildPackages(PackageRequest request)
    {
        var response = new PackageResponse { Incidentals = new() { Packages = [] } };
        foreach (var name in request.Pkgs ?? [])
        {
            if (!cachedPackages.TryGetValue(name, out var payout))
                return null;
            response.Incidentals.Packages![name] = payout;
        }
        return response;
    }
}
