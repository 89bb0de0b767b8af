/*
 * Pairs a stat with a whole amount, found by preset name through GetGemPreset.
 */
namespace Brindle.Battle;

public sealed class GemStatPreset
{
    public BattleStats Stat { get; set; }
    public long Amount { get; set; }
}
