namespace Duskmere;

/// <summary>
/// Names one call on all its tries, so that the server answers a repetition without doing the work again. Without it nothing is remembered.
/// </summary>
public static class CallHeader
{
    public const string Name = "Call";

    /// <summary>For one call. It begins with the time: what the server remembers of the latest calls lies side by side, and is soon stored.</summary>
    public static string CreateId() => Guid.CreateVersion7(Clock.Current.GetUtcNow()).ToString("N");
}
