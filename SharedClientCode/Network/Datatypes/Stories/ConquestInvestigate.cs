/*
 * Describes a search by a set of distinct names, a floor and a repeat count.
 */
namespace Duskmere;

public sealed class ConquestInvestigate
{
    public HashSet<string>? LookFor { get; set; }
    public int Floor { get; set; }
    public int RepeatCount { get; set; }
}
