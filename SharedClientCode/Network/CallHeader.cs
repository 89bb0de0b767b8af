namespace Duskmere;

/// <summary>
/// Names one call on all its tries, so that the server answers a repetition without doing the work again. Without it nothing is remembered.
/// </summary>
public static class CallHeader
{
    public const string Name = "Call";

    /// <summary>A new id for a call. It begins with the time, so that the server stores the answers of recent calls close together, which is fast.</summary>
    public static string CreateId() => Guid.CreateVersion7(Clock.Current.GetUtcNow()).ToString("N");
}
