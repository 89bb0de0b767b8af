namespace Duskmere;

public sealed class ShopsResponse : GameResponse;
