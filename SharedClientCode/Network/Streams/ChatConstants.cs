namespace Duskmere;

public static partial class ChatConstants
{
    public const string CLUSTER_CHAT_PREFIX = "Cluster-";
    public const string SHARD_CHAT_PREFIX = "Shard-";
    public const string GUILD_CHAT_PREFIX = "Guild-";
    public const string GUILD_PRIVATE_CHAT_PREFIX = "GuildPrv-";
    public const string GROUP_CHAT_MEMBERS_PREFIX = "GroupMembers-";
    public const string ROOM_MEMBER_LIST_PREFIX = "RoomMembers-";
    public const string MY_GROUPS_KEY = "MyGroups";
    public const string GROUP_CHAT_MESSAGES = "GroupChat";
    public const string DIRECT_CHAT_MESSAGES = "DirectChat";

    /// <summary>Behind a room's key: the list of its messages.</summary>
    public const string MESSAGES_SUFFIX = "Messages";

    /// <summary>Behind a room's key: likes and gifts by message.</summary>
    public const string VARIABLES_SUFFIX = "Variables";

    public const string CLAIMED_GUILD_GIFT_PREFIX = "CLAIM_GGIFT-";
    public const string GUILD_REWARD_SUFFIX = "GuildReward-";
    public const string SYSTEM_SOURCE = "SYSTEM";

    public static string GetRoomMembersKey(string groupName) => CacheAndStreamConstants.PUBLIC_PREFIX + ROOM_MEMBER_LIST_PREFIX + groupName;

    public static string GetGroupChatMembersKey(string roomKey) => CacheAndStreamConstants.PUBLIC_PREFIX + GROUP_CHAT_MEMBERS_PREFIX + roomKey;

    public static string GetMyChatGroupsKey(string uid) => CacheAndStreamConstants.GetPersonalCacheKey(uid, MY_GROUPS_KEY);

    public static string ClusterRoomKey(string cluster) => CacheAndStreamConstants.PUBLIC_PREFIX + CLUSTER_CHAT_PREFIX + cluster;

    public static string ShardRoomKey(int shard) => CacheAndStreamConstants.PUBLIC_PREFIX + SHARD_CHAT_PREFIX + shard;

    public static string GuildRoomKey(string gid) => GUILD_CHAT_PREFIX + gid;

    public static string GuildPrivateRoomKey(string gid) => GUILD_PRIVATE_CHAT_PREFIX + gid;

    public static string GroupChatMessagesKey(string uid) => CacheAndStreamConstants.GetPersonalCacheKey(uid, GROUP_CHAT_MESSAGES);

    public static string DirectChatMessagesKey(string uid) => CacheAndStreamConstants.GetPersonalCacheKey(uid, DIRECT_CHAT_MESSAGES);
}
