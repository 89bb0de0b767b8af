/*
 * Pairs one moment with a list, so several summoned types can share it.
 */
namespace Duskmere;

public sealed class SummonHistoryResponseItem
{
    public long When { get; set; }
    public List<string>? Types { get; set; }
}
