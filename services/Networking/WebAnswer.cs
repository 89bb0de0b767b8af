namespace Nightlore;

/// <summary>How an HTTP exchange ended. Without an error it holds the whole body.</summary>
public sealed record WebAnswer(string Url, int Status, byte[] Body, string? Error)
{
    public const string NotReachable = "NotReachable";
    public const string TimedOut = "Request timeout";

    /// <summary>The number of changes of the world that the answer includes; 0 if it is unknown.</summary>
    public long Order { get; init; }

    /// <summary>The id of the world that answered; null if it tells none.</summary>
    public string? World { get; init; }

    public bool IsSuccess => Error is null;

    /// <summary>True when it is unknown whether the server has done what it was asked: no answer came, or one from a server in between.</summary>
    public bool IsLost => Error is not null && Status is 0 or 502 or 503 or 504;
}
