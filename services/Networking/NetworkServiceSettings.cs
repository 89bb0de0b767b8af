namespace Nightlore;

public sealed class NetworkServiceSettings
{
    /// <summary>Shared by all requests that ask for nothing else.</summary>
    public static readonly NetworkServiceSettings defaultSettings = new() { timeout = 15 };

    /// <summary>Seconds; 0 waits for ever.</summary>
    public int timeout;

    /// <summary>The answer comes from the server even where the client remembers one.</summary>
    public bool ignoreCache;

    public NetworkServiceSettings()
    {
    }

    public NetworkServiceSettings(NetworkServiceSettings other) => (timeout, ignoreCache) = (other.timeout, other.ignoreCache);
}
