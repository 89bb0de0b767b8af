/*
 * Holds a war's start and length as plain, unchecked numbers.
 */
namespace Duskmere;

public sealed class WarSchedule
{
    public int Length { get; set; }
    public long StartUTX { get; set; }
}
