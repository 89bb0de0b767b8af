using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Something under a point of the screen; the camera is none for overlays.</summary>
public readonly record struct RaycastHit(SceneObject Object, Camera? Camera);

/// <summary>Finds things of the world under a point, after every canvas was asked. Registers itself in <see cref="EventSystem.WorldRaycasters"/>.</summary>
public interface IWorldRaycaster
{
    void Raycast(Vector2 screen, List<RaycastHit> hits);
}
