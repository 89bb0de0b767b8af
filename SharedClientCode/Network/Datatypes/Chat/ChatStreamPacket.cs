namespace Duskmere;

public sealed class ChatStreamPacket
{
    public ChatMessage? Message { get; set; }

    /// <summary>Likes and gifts of a message. Sent with it, and again by itself after each change of them.</summary>
    public ChatVariable? Variable { get; set; }

    public string? TypingUid { get; set; }
    public string? TypingGroup { get; set; }
    public string? TypingDirect { get; set; }
}
