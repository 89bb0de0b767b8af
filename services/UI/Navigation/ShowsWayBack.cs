using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the back button on a destination of the bar, when the player was led there from another screen.</summary>
public sealed class ShowsWayBack : Component
{
    [Authored] private SceneObject? button;
    [Inject] private PopupNavigation navigation = null!;

    protected override void OnCreated() => navigation.OnHistoryChanged += Show;

    protected override void OnDestroyed() => navigation.OnHistoryChanged -= Show;

    private void Show() => button?.SetActive(GetComponent<IVisualCanvasBase>()?.PopupCreationSettings is { } own && navigation.LeadsBackFrom(own.Name));
}
