namespace Duskmere;

public sealed class AdjustGemsResponse : GameResponse;
