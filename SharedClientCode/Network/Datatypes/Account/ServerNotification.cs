namespace Duskmere;

/// <summary>A notice to all players of a shard.</summary>
public sealed class ServerNotification
{
    /// <summary>Key of the notice's text.</summary>
    public string Key { get; set; } = null!;

    public List<string>? Args { get; set; }

    /// <summary>Whom the notice is about.</summary>
    public string? Uid { get; set; }

    public int Priority { get; set; }
    public long Utx { get; set; }

    public ServerNotification()
    {
    }

    public ServerNotification(string key, List<string>? args = null, string? uid = null, int priority = 0, long utx = 0)
    {
        Key = key;
        Args = args;
        Uid = uid;
        Priority = priority;
        Utx = utx;
    }

    public ServerNotification(ServerNotificationKeys key, List<string>? args = null, string? uid = null, int priority = 0, long utx = 0)
        : this(key.ToString(), args, uid, priority, utx)
    {
    }
}
