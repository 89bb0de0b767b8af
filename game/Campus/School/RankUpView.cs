using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <remarks>User objects: the rank before and after.</remarks>
public sealed class RankUpView : UICanvasComponentView<RankUpViewModel>, IVisualCanvasBackButtonOverride
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    [Wired]
    public void DoClose() => ViewModel.Close(this);

    public void GoBack() => DoClose();

    protected override void OnViewInitialize(object?[]? userObjects) =>
        ViewModel.Initialize(GetUserObjectOrDefault<int>(userObjects, 0), GetUserObjectOrDefault<int>(userObjects, 1));
}
