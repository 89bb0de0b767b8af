/*
 * Ranks spirits in ascending order, which matters because GetMergeXp compares members by range.
 */
namespace Brindle.Battle;

public enum SpiritRarity
{
    R1,
    R2,
    R3,
    R4,
    R5,
    R6,
    R7,
    R8,
    R9,
    R10,
    R11,
    R12,
}
