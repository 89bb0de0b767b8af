namespace Duskmere;

/// <summary>A request whose answer says until when it may be used again.</summary>
public abstract class TimestampCacheableRequest : GameRequest
{
    public override string GetCacheIdentifier() => CacheIdentifierWithFields();
}
