namespace Duskmere;

public sealed class ChatStreamPacket
{
    public ChatMessage? Message { get; set; }

    /// <summary>Comes with a new message, or alone when likes or a gift change.</summary>
    public ChatVariable? Variable { get; set; }

    public string? TypingUid { get; set; }
    public string? TypingGroup { get; set; }
    public string? TypingDirect { get; set; }
}
