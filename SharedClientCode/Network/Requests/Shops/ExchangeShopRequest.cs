namespace Duskmere;

/// <summary>Makes a trade, or lists the shops when nothing is set.</summary>
public sealed class ExchangeShopRequest : TimestampCacheableRequest
{
    public const int BULK_BUY_MAX = 99;

    public string? Shop { get; set; }
    public string? Trade { get; set; }

    /// <summary>From 1 to <see cref="BULK_BUY_MAX"/>.</summary>
    public int Count { get; set; }
}
