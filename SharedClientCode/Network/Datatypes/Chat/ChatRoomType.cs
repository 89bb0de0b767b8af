namespace Duskmere;

public enum ChatRoomType
{
    Guild,

    /// <summary>The room of a guild's officers.</summary>
    GuildPrivate,
    Shard,
    Cluster,
    GroupChat,
    DirectChat,
}
