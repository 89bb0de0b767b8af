/*
 * Stores one long per battle stat in an array indexed by the enum's number, so MDef must stay the
 * highest-numbered stat.
 */
namespace Brindle.Battle;

/// <summary>A value for each battle stat.</summary>
public sealed class BattleStatTable
{
    private readonly long[] values = new long[(int)BattleStats.MDef + 1];

    public long this[BattleStats stat]
    {
        get => values[(int)stat];
        set => values[(int)stat] = value;
    }

    public BattleStatTable Copy()
    {
        var copy = new BattleStatTable();
        values.CopyTo(copy.values, 0);
        return copy;
    }
}
