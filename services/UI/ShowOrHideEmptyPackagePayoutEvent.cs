using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows or hides by whether a bound payout is empty. Null counts as empty.</summary>
public sealed class ShowOrHideEmptyPackagePayoutEvent : EmptinessEvent<PackagePayout>
{
    [Authored] private PropertyBindingReference<PackagePayout> m_BindPackagePayout = new();

    protected override PropertyBindingReference<PackagePayout> Reference => m_BindPackagePayout;

    protected override void OnValue(PackagePayout? value) => ShowFor(value is not { CountAllItems: > 0 });
}
