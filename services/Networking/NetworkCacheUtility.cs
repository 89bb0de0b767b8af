using Duskmere;

namespace Nightlore;

/// <summary>The one form of each list request that is remembered. Any other field makes it another request.</summary>
public static class NetworkCacheUtility
{
    public static BannersRequest BannersRequest => new();
    public static RelationshipsRequest RelationshipsRequest => new();
    public static EventsRequest EventsRequest => new() { ListEventFamilies = true };
    public static MissionsRequest MissionsRequest => new() { ListMissions = true, MissionsProgress = true };
    public static ExchangeShopRequest ExchangeShopRequest => new();
    public static SpecialsRequest SpecialsRequest => new();
}
