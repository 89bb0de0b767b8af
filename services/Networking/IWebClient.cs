namespace Nightlore;

public interface IWebClient
{
    /// <summary>False when no network could lead to this address.</summary>
    bool CanReach(string url);

    /// <summary>Tells failures in the answer. Only a cancellation is thrown.</summary>
    Task<WebAnswer> SendAsync(WebCall call, CancellationToken cancel = default);
}
