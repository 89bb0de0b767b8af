using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Follows a payout; none is an empty one.</summary>
public sealed class ShowOrHideEmptyPackagePayoutEvent : EmptinessEvent<PackagePayout>
{
    [Authored] private PropertyBindingReference<PackagePayout> m_BindPackagePayout = new();

    protected override PropertyBindingReference<PackagePayout> Reference => m_BindPackagePayout;

    protected override void OnValue(PackagePayout? value) => ShowFor(value is not { CountAllItems: > 0 });
}
