using System.Numerics;

namespace Nightlore.Engine;

/// <summary>An object under a point of the screen. The camera is null for overlays.</summary>
public readonly record struct RaycastHit(SceneObject Object, Camera? Camera);

/// <summary>Finds objects of the world under a point, behind all canvases. Registers itself in <see cref="EventSystem.WorldRaycasters"/>.</summary>
public interface IWorldRaycaster
{
    void Raycast(Vector2 screen, List<RaycastHit> hits);
}
