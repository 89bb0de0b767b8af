namespace Duskmere;

public sealed class WarCacheResponse : GameResponse
{
    /// <summary>A packed <see cref="WarClientCosmetics"/>.</summary>
    public byte[]? CosmeticsCompressed { get; set; }

    /// <summary>A packed <see cref="WarCachedDataClient"/>.</summary>
    public byte[]? CachedDataCompressed { get; set; }
}
