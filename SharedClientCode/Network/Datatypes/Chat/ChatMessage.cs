namespace Duskmere;

/// <summary>A message as the server keeps it and sends it round.</summary>
public class ChatMessage : ChatMessageBase
{
    /// <summary>User id of the author, or "SYSTEM".</summary>
    public string Source { get; set; } = null!;

    public string SourceName { get; set; } = null!;
    public string? GroupKey { get; set; }

    /// <summary>User id to display name: everyone in a group, or the two who talk directly.</summary>
    public Dictionary<string, string>? GroupMembers { get; set; }

    public long Utx { get; set; }
    public string Id { get; set; } = null!;

    /// <summary>Number of the chat frame, 0 for none.</summary>
    public int Banner { get; set; }

    /// <summary>1 is the golden bubble.</summary>
    public int ChatBubble { get; set; }

    /// <summary>Number of the arena badge, 0 for none.</summary>
    public int Badge { get; set; }

    public string? GuildName { get; set; }
    public GuildRole GuildRole { get; set; }
    public string? Favorite { get; set; }
    public int Shard { get; set; }
}
