using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Pictures, rarities, times and amounts that follow a view model.</summary>
[Gallery("Bound widgets", "Game")]
public sealed class BoundWidgetsPage() : SamplePage("Gallery/Kit/BoundWidgets", typeof(BoundWidgetsPageView));

public sealed class BoundWidgetsPageView : UICanvasView<BoundWidgetsPageModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}
