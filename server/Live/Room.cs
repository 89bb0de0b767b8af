using System.Text;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A place where several players hear each new entry, and can read the latest ones later.</summary>
/// <param name="History">Its name in the live caches.</param>
/// <param name="Most">Entries to keep.</param>
/// <param name="Seconds">How long an entry is kept.</param>
/// <param name="Topics">Topics on which new entries are sent.</param>
public sealed record Room(string History, int Most, long Seconds, bool IsCompressed, params IReadOnlyList<string> Topics)
{
    /// <summary>Notices to everybody on a shard.</summary>
    public static Room Notices(int shard)
    {
        var name = CacheAndStreamConstants.ShardNotificationsKey(shard);
        return new(name, 30, 3600, false, name);
    }

    internal byte[] Write(object entry) => IsCompressed ? CommonUtils.SerializeBinary(entry) : Encoding.UTF8.GetBytes(CommonUtils.Serialize(entry));
}
