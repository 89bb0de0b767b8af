namespace Duskmere;

public sealed class SummonHistoryRequest : GameRequest;
