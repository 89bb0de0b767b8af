namespace Nightlore.Server;

/// <summary>The kinds of text that the world's key signs, and how long they are valid.</summary>
internal static class Passes
{
    public const string Credential = "credential";
    public const string RestoreCode = "restore code";
    public const string Session = "session";
    public const string Subscribe = "subscribe";

    /// <summary>The signature of nothing: an id of the world that everybody may know.</summary>
    public const string World = "world";

    public const long SessionSeconds = 24 * 3600;
    public const long SubscribeSeconds = Duskmere.Constants.CACHE_TOKEN_LIFESPAN_MINUTES * 60;
}
