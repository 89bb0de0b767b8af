using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The dark background of the first night, below its comics and screens.</summary>
/// <remarks>User object: a callback that hides the loading screen.</remarks>
public sealed class ProloguePopupsView : UICanvasComponentView<ProloguePopupsViewModel>, IOnlyWay
{
    /// <summary>Hidden until the first screen is ready: the title stays in view meanwhile.</summary>
    [Authored] private SceneObject ground = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    /// <summary>Ends with the first night.</summary>
    public Task Night { get; private set; } = Task.CompletedTask;

    public override bool PreventGlobalBackInput() => true;

    protected override void OnViewInitialize(object?[]? userObjects)
    {
        ViewModel.Owner = SceneObject;
        var whenReady = GetUserObjectOrDefault<Action>(userObjects, 0);
        ViewModel.InitializationDone = () =>
        {
            ground.SetActive(true);
            whenReady?.Invoke();
        };
        Night = ViewModel.ShowPopups();
    }
}
