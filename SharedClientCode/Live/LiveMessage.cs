namespace Duskmere;

/// <summary>One line of a topic's stream. A line that holds nothing keeps the connection alive.</summary>
public sealed class LiveMessage
{
    public byte[]? Bytes { get; set; }
    public string? Text { get; set; }

    /// <summary>The stream ends behind it.</summary>
    public string? Error { get; set; }
}
