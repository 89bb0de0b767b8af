namespace Duskmere;

/// <summary>One outcome of a draw; its chance is its share of all <see cref="Odds"/>.</summary>
public sealed class PackageOddsItem(int odds, PackagePayout payout)
{
    public int Odds { get; set; } = odds;
    public PackagePayout Payout { get; set; } = payout;
}
