namespace Duskmere;

/// <summary>One line of a game's connection. A line that holds nothing keeps it alive.</summary>
public sealed class LiveMessage
{
    /// <summary>Nothing where the whole connection is meant.</summary>
    public string? Topic { get; set; }
    public byte[]? Bytes { get; set; }

    /// <summary>The packet's number, the same on every stream: who listens on two for a moment hears it once.</summary>
    public long Number { get; set; }
    public string? Text { get; set; }

    /// <summary>The stream ends behind it.</summary>
    public string? Error { get; set; }
}
