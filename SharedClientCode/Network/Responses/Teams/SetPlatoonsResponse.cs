namespace Duskmere;

public sealed class SetPlatoonsResponse : GameResponse;
