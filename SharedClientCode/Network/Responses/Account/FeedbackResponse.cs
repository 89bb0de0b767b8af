namespace Duskmere;

public sealed class FeedbackResponse : GameResponse;
