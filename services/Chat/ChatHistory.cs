using Duskmere;

namespace Nightlore;

/// <summary>A room's messages, the oldest first, with their likes and gifts.</summary>
public sealed class ChatHistory
{
    public List<ChatMessage> Messages { get; init; } = [];

    /// <summary>Likes and gifts, by the message's id.</summary>
    public Dictionary<string, ChatVariable> Variables { get; init; } = [];

    /// <summary>Adds a message. False when it is there already, since live packets and fetched histories overlap.</summary>
    public bool Add(ChatMessage message)
    {
        // A repeated message can only be among the latest.
        if (Messages.FindLastIndex(x => x.Id == message.Id) >= 0)
            return false;
        Messages.Add(message);
        return true;
    }

    /// <summary>Keeps the newest state, in whatever order they arrive.</summary>
    public void Set(ChatVariable variable)
    {
        if (!Variables.TryGetValue(variable.Id, out var known) || known.Version <= variable.Version)
            Variables[variable.Id] = variable;
    }

    /// <summary>Adds messages that arrived while this history was being fetched.</summary>
    public void TakeLater(ChatHistory former)
    {
        var known = Messages.Select(static x => x.Id).ToHashSet();
        var last = Messages.Count == 0 ? 0 : Messages[^1].Utx;
        Messages.AddRange(former.Messages.Where(x => x.Utx >= last && !known.Contains(x.Id)));
        // Of equal states, the fetched one counts: the other may have a like that never reached the server.
        foreach (var variable in former.Variables.Values.Where(x => !Variables.TryGetValue(x.Id, out var fetched) || fetched.Version < x.Version))
            Variables[variable.Id] = variable;
    }
}

public enum LocalMessageStatus
{
    Sending,
    Sent,
    Error,
}

/// <summary>A message of the player's own, until the server's copy replaces it.</summary>
public sealed class LocalChatMessage : ChatMessage
{
    public LocalMessageStatus Status { get; set; }

    /// <summary>The room in which it was written.</summary>
    public ChatRoomType RoomType { get; init; }

    /// <summary>Id of the newest message when it was written; empty if there was none, null if the room hadn't been read.</summary>
    public string? Former { get; init; }

    /// <summary>The server posts a text once for each id, so a text that is sent again has the same one: only the answer may have been lost.</summary>
    public string Call { get; init; } = "";

    /// <summary>Null until the server has answered.</summary>
    public string? ServerMessageID { get; set; }
}

public interface IChatListener
{
    /// <summary>Whether private talks can be read here. Then nothing else announces their lines.</summary>
    bool ShowsPrivateTalks => true;

    void OnChatMessage(ChatMessage message, ChatVariable? variable, string topic);
    void OnChatVariable(ChatVariable variable, string topic);

    /// <param name="room">A public room's topic; for private talks, the key of all groups or of all direct talks.</param>
    void OnChatHistory(ChatHistory history, string room);
    void OnChatTyping(string uid, string? group, string topic, bool isDirect);
    void OnChatMessageSending(LocalChatMessage message, string topic);
    void OnChatMessageSent(LocalChatMessage localMessage, ChatMessage message, ChatVariable? variable, string topic);
    void OnChatMessageError(LocalChatMessage message, string topic);

    /// <summary>Called when a failed message was sent again and has arrived.</summary>
    void OnChatMessageForgotten(string id) { }
}
