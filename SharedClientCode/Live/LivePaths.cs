namespace Duskmere;

/// <summary>
/// Where the live caches and topics are reached below the world's address: live/{cache}/{kind}/{key}. All of them are read with GET
/// and the player's token as bearer.
/// </summary>
public static class LivePaths
{
    public const string Root = "live/";
    public const string List = "list";
    public const string Dictionary = "dictionary";
    public const string Set = "set";
    public const string Value = "value";

    /// <summary>
    /// A connection that returns lines of <see cref="LiveMessage"/>, the first one at once. The key is a name that the game chooses.
    /// </summary>
    public const string Connection = "connection";

    /// <summary>From the answer on, the topic is heard on the connection that the header names...</summary>
    public const string Topic = "topic";

    /// <summary>...until then.</summary>
    public const string Silence = "silence";
    public const string ConnectionHeader = "Live-Connection";

    public static string Of(string cache, string kind, string key) => $"{Root}{cache}/{kind}/{Uri.EscapeDataString(key)}";
}
