/*
 * Pairs a name with its drop rate, for lists of chances.
 */
namespace Duskmere;

public sealed class DropRate
{
    public string Name { get; set; } = null!;
    public float Rate { get; set; }
}
