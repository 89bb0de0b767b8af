using Duskmere;

namespace Nightlore;

/// <summary>What was said in a room, oldest first, and what became of it.</summary>
public sealed class ChatHistory
{
    public List<ChatMessage> Messages { get; init; } = [];

    /// <summary>Likes and gifts, by the message's id.</summary>
    public Dictionary<string, ChatVariable> Variables { get; init; } = [];

    /// <summary>False if it stands there already: live packets and what was pulled overlap.</summary>
    public bool Add(ChatMessage message)
    {
        // The same message can only be among the last ones.
        if (Messages.FindLastIndex(x => x.Id == message.Id) >= 0)
            return false;
        Messages.Add(message);
        return true;
    }

    /// <summary>The newest state counts, in whatever order it comes.</summary>
    public void Set(ChatVariable variable)
    {
        if (!Variables.TryGetValue(variable.Id, out var known) || known.Version <= variable.Version)
            Variables[variable.Id] = variable;
    }

    /// <summary>What was heard while this one was on its way.</summary>
    public void TakeLater(ChatHistory former)
    {
        var known = Messages.Select(static x => x.Id).ToHashSet();
        var last = Messages.Count == 0 ? 0 : Messages[^1].Utx;
        Messages.AddRange(former.Messages.Where(x => x.Utx >= last && !known.Contains(x.Id)));
        foreach (var variable in former.Variables.Values)
            Set(variable);
    }
}

public enum LocalMessageStatus
{
    Sending,
    Sent,
    Error,
}

/// <summary>What the player has just written, until the server's copy takes its place.</summary>
public sealed class LocalChatMessage : ChatMessage
{
    public LocalMessageStatus Status { get; set; }

    /// <summary>Unknown until the server has answered.</summary>
    public string? ServerMessageID { get; set; }
}

public interface IChatListener
{
    void OnChatMessage(ChatMessage message, ChatVariable? variable, string topic);
    void OnChatVariable(ChatVariable variable, string topic);

    /// <param name="room">A public room's topic; for private talks, the key of all groups or of all direct talks.</param>
    void OnChatHistory(ChatHistory history, string room);
    void OnChatTyping(string uid, string? group, string topic, bool isDirect);
    void OnChatMessageSending(LocalChatMessage message, string topic);
    void OnChatMessageSent(LocalChatMessage localMessage, ChatMessage message, ChatVariable? variable, string topic);
    void OnChatMessageError(LocalChatMessage message, string topic);

    /// <summary>One that had failed was written again, and has arrived.</summary>
    void OnChatMessageForgotten(string id) { }
}
