/*
 * Lists the outcomes of a weighted draw: odds of 1 and 3 mean chances of 25% and 75%.
 */
namespace Duskmere;

public sealed class PackageOdds
{
    public List<PackageOddsItem>? Payouts { get; set; }
}
