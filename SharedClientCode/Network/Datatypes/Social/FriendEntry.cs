namespace Duskmere;

/// <summary>A friend, or a request that is still open.</summary>
public sealed class FriendEntry
{
    public string Uid { get; set; } = null!;
    public long Utx { get; set; }
}
