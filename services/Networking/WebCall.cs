namespace Nightlore;

/// <summary>One HTTP exchange as it is asked for.</summary>
public sealed record WebCall(string Url)
{
    public string Method { get; init; } = "GET";
    public byte[]? Body { get; init; }
    public string ContentType { get; init; } = "application/octet-stream";
    public IReadOnlyDictionary<string, string>? Headers { get; init; }

    /// <summary>Seconds for all of it; with 0, as many as it takes while something still comes.</summary>
    public int Timeout { get; init; }

    /// <summary>Receives the loaded part, from 0 to 1, on the game's thread.</summary>
    public IProgress<float>? Progress { get; init; }
}
