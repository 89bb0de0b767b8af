namespace Duskmere;

public sealed class MessageFeedResponse : GameResponse;
