namespace Duskmere;

public sealed class EquipResponse : GameResponse;
