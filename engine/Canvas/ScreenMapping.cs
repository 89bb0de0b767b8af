using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Converts between the space of a rect and the engine's screen, with or without a camera.</summary>
public static class ScreenMapping
{
    /// <summary>Returns false if the rect is seen from its edge or is behind the camera.</summary>
    public static bool TryToLocal(Transform transform, Camera? camera, Vector2 screen, out Vector2 local)
    {
        var (origin, direction) = camera != null ? camera.ScreenPointToRay(screen) : (new Vector3(screen, 0), Vector3.UnitZ);

        // Only the x and y axes are used, so that a depth scale of 0 does no harm.
        var matrix = transform.LocalToWorld;
        var x = new Vector3(matrix.M11, matrix.M12, matrix.M13);
        var y = new Vector3(matrix.M21, matrix.M22, matrix.M23);
        var normal = Vector3.Cross(x, y);
        var slope = Vector3.Dot(direction, normal);
        var area = normal.LengthSquared();
        local = default;

        // Compared with the rect's own scale, because close to a camera, a whole screen is less than a unit high.
        if (area <= 1e-12f * x.LengthSquared() * y.LengthSquared() || slope * slope <= 1e-12f * area)
            return false;

        var along = Vector3.Dot(matrix.Translation - origin, normal) / slope;
        if (camera != null && along < 0)
            return false;
        var point = origin + direction * along - matrix.Translation;
        local = new(Vector3.Dot(Vector3.Cross(point, y), normal) / area, Vector3.Dot(Vector3.Cross(x, point), normal) / area);
        return true;
    }

    public static Vector2 ToScreen(Vector3 world, Camera? camera) => camera != null ? camera.WorldToScreenPoint(world) : new(world.X, world.Y);

    /// <summary>Returns the camera that shows the canvas above an object; null for overlays.</summary>
    public static Camera? CameraOf(Transform transform)
    {
        var root = transform.SceneObject.GetComponentInParent<Canvas>()?.Root;
        return root is null || root.Mode == CanvasMode.Overlay ? null : root.WorldCamera;
    }
}
