using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows where the player has tapped.</summary>
public sealed class TapEffect : Component
{
    /// <summary>It is copied for each tap, and ends by itself.</summary>
    [Authored] private SceneObject particle = null!;

    protected override void OnEnabled() => Host.Part<EventSystem>().Released += Show;

    protected override void OnDisabled() => Host.Part<EventSystem>().Released -= Show;

    private void Show(PointerEvent pointer)
    {
        if (!ScreenMapping.TryToLocal(Transform, ScreenMapping.CameraOf(Transform), pointer.Position, out var place))
            return;
        var copy = ObjectCopier.Copy(particle, Transform);
        copy.Transform.LocalPosition = new(place, 0);
        copy.SetActive(true);
    }
}
