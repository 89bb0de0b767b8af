using Duskmere;

namespace Nightlore.Tests;

/// <summary>Records the packets that it receives, and fails at one with the ping "break".</summary>
internal sealed class TopicListener : ITopicCacheListener
{
    public List<string> Heard { get; } = [];

    public void OnStreamPacket(string topic, StreamPacket packet)
    {
        Heard.Add(packet.Ping ?? "packet");
        if (packet.Ping == "break")
            throw new InvalidOperationException("broken listener");
    }

    public void OnTopicError(string topic, string errorMessage) => Heard.Add("error " + errorMessage);

    public void OnTopicSubscriptionError(string topic, string errorMessage) => Heard.Add("lost " + errorMessage);

    public Task OnTopicSubscriptionSuccessAsync(string topic)
    {
        Heard.Add("subscribed");
        return Task.CompletedTask;
    }
}
