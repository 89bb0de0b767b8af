using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Opens every picker with something to choose from, and shows what was chosen.</summary>
[Gallery("Pickers", "Game")]
public sealed class PickersPage() : SamplePage("Gallery/Pickers/Page", typeof(PickersPageView));

public sealed class PickersPageView : UICanvasView<PickersPageModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;
}
