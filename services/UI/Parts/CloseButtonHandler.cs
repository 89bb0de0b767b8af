using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Closes the popup around it.</summary>
public sealed class CloseButtonHandler : Component, IWayBack
{
    [Authored] private bool autoSetupCloseAtRuntime = true;
    [Inject] private IPopupFactory popupFactory = null!;

    [Wired]
    public void DoClose()
    {
        if (IsActiveAndEnabled)
            popupFactory.CloseThisPopupAsync(SceneObject).Forget();
    }

    /// <summary>A button that does something else already is left alone.</summary>
    protected override void OnCreated()
    {
        if (autoSetupCloseAtRuntime && GetComponent<Button>() is { OnClick: { HasWiredCalls: false } click })
            click.AddListener(DoClose);
    }
}
