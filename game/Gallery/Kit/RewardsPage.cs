/*
 * Lists the sample packages by name, so that each can be opened. RewardsPageModel supplies the
 * entries and the command, while the types here bind them to the template, its list and its cells.
 */
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Every package of the sample world, to be opened.</summary>
[Gallery("Packages", "Game")]
public sealed class RewardsPage() : SamplePage("Gallery/Kit/Rewards", typeof(RewardsPageView));

/// <summary>
/// One row: the name to show and the payout that opens.
/// </summary>
public sealed record RewardsPagePackage(string Name, PackagePayout Payout);

public sealed class RewardsPageView : UICanvasView<RewardsPageModel>, IOnlyWay
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}

public sealed class RewardsPageCell : ListElementT<RewardsPagePackage>;

[DefaultListElement(typeof(RewardsPageCell))]
public sealed class RewardsPageList : ListModelContentProvider<RewardsPagePackage>;
