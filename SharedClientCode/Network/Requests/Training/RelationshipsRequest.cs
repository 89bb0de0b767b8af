namespace Duskmere;

public sealed class RelationshipsRequest : TimestampCacheableRequest
{
    /// <summary>A completed relationship; none to list them all.</summary>
    public string? Claim { get; set; }
}
