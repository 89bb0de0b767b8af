namespace Duskmere;

public sealed class ImproveGemResponse : GameResponse;
