namespace Duskmere;

/// <summary>Every message on a topic. Only the members that concern its topic are set.</summary>
public sealed class StreamPacket
{
    /// <summary>For a war: the state's version once the change is applied.</summary>
    public int Version { get; set; }

    public RaidClient? RaidState { get; set; }
    public RaidInvite? RaidInvite { get; set; }
    public WarStreamPacket? WarStreamPacket { get; set; }
    public ChatStreamPacket? ChatStreamPacket { get; set; }
    public ServerNotification? ServerNotification { get; set; }

    /// <summary>The cached war data changed and must be fetched again.</summary>
    public bool CacheCleared { get; set; }

    /// <summary>To be sent back as <see cref="ChatRequest.AckPing"/>.</summary>
    public string? Ping { get; set; }

    /// <summary>User id of a player who has received what this one sent.</summary>
    public string? AckFrom { get; set; }

    /// <summary>Id of the guild that took the player in.</summary>
    public string? GuildAccepted { get; set; }

    public bool GuildKicked { get; set; }

    /// <summary>Id of the guild that has turned the player's application down.</summary>
    public string? GuildDeclined { get; set; }

    /// <summary>Somebody has knocked at the house, and the player may open.</summary>
    public bool GuildApplicants { get; set; }

    /// <summary>Others have changed the player's house: the next answer tells how.</summary>
    public bool GuildChanged { get; set; }

    /// <summary>Somebody has asked the player to be a friend, has answered, or is none any more.</summary>
    public bool FriendsChanged { get; set; }

    /// <summary>Somebody has challenged the player in an arena, which moved both of them.</summary>
    public bool ArenaChanged { get; set; }
}
