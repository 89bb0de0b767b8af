namespace Duskmere;

/// <summary>
/// One call to the game server. The class's name is the last part of the address it is sent to, and "Response" in
/// place of "Request" names its answer.
/// </summary>
public abstract class GameRequest
{
    [Secret]
    public string? Session { get; set; }

    public int Id { get; set; }

    public virtual bool IsThrottled() => false;

    /// <summary>Whether the server answers only to a valid session.</summary>
    public virtual bool RequireValidation() => true;

    /// <summary>The key under which the client keeps the answer.</summary>
    public virtual string GetCacheIdentifier() => GetType().FullName!;

    /// <summary>For requests that come without a body.</summary>
    public virtual void PopulateFromRestRequest(Dictionary<string, string> headers, Dictionary<string, string> queryStringParams)
    {
    }

    /// <summary>The same for all requests with the same content, without session and id.</summary>
    protected string CacheIdentifierWithFields()
    {
        var (id, session) = (Id, Session);
        (Id, Session) = (0, null);
        try
        {
            return GetType().FullName + CommonUtils.Serialize(this);
        }
        finally
        {
            (Id, Session) = (id, session);
        }
    }
}
