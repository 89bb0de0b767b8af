using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A screen of the bar has no way back, except for whoever was sent there from another one.</summary>
public sealed class ShowsWayBack : Component
{
    [Authored] private SceneObject? button;
    [Inject] private PopupNavigation navigation = null!;

    protected override void OnCreated() => navigation.OnHistoryChanged += Show;

    protected override void OnDestroyed() => navigation.OnHistoryChanged -= Show;

    private void Show() => button?.SetActive(GetComponent<IVisualCanvasBase>()?.PopupCreationSettings is { } own && navigation.LeadsBackFrom(own.Name));
}
