namespace Duskmere;

public sealed class BannersRequest : TimestampCacheableRequest
{
    /// <summary>The banner whose free chest is claimed; none to list them all.</summary>
    public string? ClaimFree { get; set; }
}
