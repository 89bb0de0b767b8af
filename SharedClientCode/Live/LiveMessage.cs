namespace Duskmere;

/// <summary>One line of a topic's stream. A line that holds nothing keeps the connection alive.</summary>
public sealed class LiveMessage
{
    public byte[]? Bytes { get; set; }

    /// <summary>The packet's number, the same on every stream: who listens on two for a moment hears it once.</summary>
    public long Number { get; set; }
    public string? Text { get; set; }

    /// <summary>The stream ends behind it.</summary>
    public string? Error { get; set; }
}
