namespace Duskmere;

/// <summary>Each member that is set is one action. A room is named by its type and, for groups and direct chats, its key.</summary>
public sealed class ChatRequest : GameRequest
{
    public ChatMessageBase? ChatMessage { get; set; }
    public string? GroupKey { get; set; }
    public string? DirectMessageTarget { get; set; }
    public ChatRoomType RoomType { get; set; }
    public string? RemoveGroupMember { get; set; }

    /// <summary>Alone, it founds a group.</summary>
    public HashSet<string>? AddGroupMembers { get; set; }

    public bool NotifyTyping { get; set; }
    public string? BlockUser { get; set; }
    public string? UnblockUser { get; set; }
    public bool ListBlockedUsers { get; set; }

    /// <summary>The message that is liked or whose stones are claimed.</summary>
    public string? MessageID { get; set; }

    public bool Like { get; set; }
    public bool ClaimStones { get; set; }
    public string? AckPing { get; set; }
}
