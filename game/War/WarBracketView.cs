using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: a <see cref="WarArgs"/>.</remarks>
public sealed class WarBracketView : UICanvasComponentView<WarBracketViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.InitializeAsync(GetUserObjectOrDefault<WarArgs>(userObjects, 0)?.Instance ?? "").Forget();

    [Wired]
    public void ShowNextDraw() => ViewModel.ShowNextDraw();
}
