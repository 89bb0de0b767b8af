namespace Duskmere;

public sealed class SummonHistoryResponse : GameResponse
{
    public List<SummonHistoryResponseItem>? SpinResults { get; set; }
}
