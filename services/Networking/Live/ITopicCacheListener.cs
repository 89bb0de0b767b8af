using Duskmere;

namespace Nightlore;

/// <summary>Receives what happens on a topic. After an error the listener has to subscribe again itself, and never at once.</summary>
public interface ITopicCacheListener
{
    void OnStreamPacket(string topic, StreamPacket packet);

    /// <summary>The server ended the topic's stream with an error.</summary>
    void OnTopicError(string topic, string errorMessage);

    /// <summary>The topic could not be subscribed, or its stream was lost.</summary>
    void OnTopicSubscriptionError(string topic, string errorMessage);
    Task OnTopicSubscriptionSuccessAsync(string topic);
}
