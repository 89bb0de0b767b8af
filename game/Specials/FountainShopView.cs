/*
 * Connects the fountain page to its view model: it hands over the page's name, starts a claim
 * without waiting for it, and lists one row per step.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Reward is null until the packages have loaded, and for a step whose package was not among them.
/// </summary>
public sealed record FountainStepRow(int Cost, bool IsDone, bool IsNext, PackagePayout? Reward);

public sealed class FountainStepElement : ListElementT<FountainStepRow>;

[DefaultListElement(typeof(FountainStepElement))]
public sealed class FountainStepsProvider : ListModelContentProvider<FountainStepRow>;

/// <summary>A fountain that takes stones step by step, and gives a reward for each.</summary>
public sealed class FountainShopView : SpecialDetailsControllerBase<FountainShopViewModel>
{
    [Wired]
    public void DoFountainClaim() => ViewModel.DoFountainClaimAsync().Forget();

    protected override void OnSpecialDetailViewModelInitialized() => ViewModel.Initialize(ItemName, SpecialViewModel);
}
