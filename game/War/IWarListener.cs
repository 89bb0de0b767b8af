using Duskmere;

namespace Nightlore;

/// <summary>A war screen that is notified of what happens in its war.</summary>
public interface IWarListener
{
    /// <summary>Names, teams or scores have changed and must be fetched again.</summary>
    void OnPacketStreamReceivedCacheAndCosmeticsRequiresUpdate();
    void OnWarStreamPackage(WarStreamPacket packet, int version);
    void OnTopicError(string errorMessage);
    Task OnTopicSubscriptionSuccessAsync();
}
