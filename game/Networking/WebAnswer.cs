namespace Nightlore;

/// <summary>How an HTTP exchange ended. Without an error it holds the whole body.</summary>
public sealed record WebAnswer(string Url, int Status, byte[] Body, string? Error)
{
    public const string NotReachable = "NotReachable";
    public const string TimedOut = "Request timeout";

    public bool IsSuccess => Error is null;
}
