namespace Duskmere;

public sealed class PassiveMailCheckResponse : GameResponse;
