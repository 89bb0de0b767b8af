namespace Duskmere;

/// <summary>Names of the topics and cache entries that game and server use.</summary>
public static class CacheAndStreamConstants
{
    public const string USER_PRIVATE_CACHE_KEY_PREFIX = "UserPrv-";
    public const string PUBLIC_PREFIX = "Public-";
    public const string DIRECT_TO_USER_STREAM_KEY = "DirectTo";
    public const string RAID_STREAM_PREFIX = "RaidStream-";
    public const string WAR_STREAM_PREFIX = "WarStream-";
    public const string SHARD_NOTIFICATIONS_PREFIX = "ShardNoti-";
    public const string WAR_CLIENT_STATE_PREFIX = "WClient-";
    public const string GLOBAL_STREAM = "Global";
    public const string GUILD_WAR_REPLAY_PREFIX = "GWarReplay-";

    public static string GetPersonalCacheKey(string me, string key) => $"{USER_PRIVATE_CACHE_KEY_PREFIX}{me}-{key}";

    public static string DirectToUserStreamKey(string me) => GetPersonalCacheKey(me, DIRECT_TO_USER_STREAM_KEY);

    public static string ShardNotificationsKey(int shard) => PUBLIC_PREFIX + SHARD_NOTIFICATIONS_PREFIX + shard;

    public static string RaidStreamKey(string raidId) => PUBLIC_PREFIX + RAID_STREAM_PREFIX + raidId;

    public static string GuildWarStreamKey(string instance) => PUBLIC_PREFIX + WAR_STREAM_PREFIX + instance;

    public static string GuildWarStateKey(string instance) => PUBLIC_PREFIX + WAR_CLIENT_STATE_PREFIX + instance;

    public static string GuildWarReplayStreamKey(string instance, string castle) =>
        $"{PUBLIC_PREFIX}{GUILD_WAR_REPLAY_PREFIX}{instance}-{castle}";
}
