namespace Duskmere;

/// <summary>Renews the token for topics, which comes as <see cref="Incidentals.SubscribeToken"/>.</summary>
public sealed class MessageFeedRequest : GameRequest;
