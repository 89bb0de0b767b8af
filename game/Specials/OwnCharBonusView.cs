using Nightlore.Engine;

namespace Nightlore;

/// <summary>Announces a character who comes more often for a while, and leads to the invitation.</summary>
public sealed class OwnCharBonusView : SpecialDetailsControllerBase<OwnCharBonusViewModel>
{
    [Wired]
    public void DoOpenSummon() => ViewModel.OpenSummonAsync().Forget();

    protected override void OnSpecialDetailViewModelInitialized() => ViewModel.Initialize(ItemName, SpecialsDetailsViewModel!.SpecialDetail.Extra, Stop);
}
