using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Measures canvases, and the space to leave free so that their content stays within the supported shapes of a screen.</summary>
public static class BrindleRectTransformUtility
{
    public static T GetOrAddComponent<T>(this Component component) where T : Component, new() => component.SceneObject.GetOrAddComponent<T>();

    public static Component GetOrAddComponent(this SceneObject item, Type type) => item.GetComponent(type) ?? item.AddComponent(type);

    public static Component GetOrAddComponent(this Component component, Type type) => component.SceneObject.GetOrAddComponent(type);

    public static float CanvasScalerFactor(Vector2 size, Vector2 referenceResolution, ScreenMatch screenMatchMode, float matchWidthOrHeight) =>
        CanvasScaler.Factor(size, referenceResolution, screenMatchMode, matchWidthOrHeight);

    public static Vector2 GetCanvasScreenSize(Canvas canvas) => canvas.DisplaySize;

    /// <summary>Returns the space to leave free: at each side of a screen that is too wide, in total for a screen that is too tall.</summary>
    public static Vector2 GetCanvasPadding(Canvas canvas) => GetCanvasPadding(GetCanvasScreenSize(canvas), canvas.SceneObject.Rect.Size);

    public static Vector2 GetCanvasPadding(Vector2 screen, Vector2 canvas)
    {
        var (aspect, tallness) = (screen.X / screen.Y, screen.Y / screen.X);
        if (aspect > CameraUtility.Widest)
            return new((canvas.X - canvas.X / ((aspect - CameraUtility.Widest) / CameraUtility.Widest + 1)) * 0.5f, 0);
        if (tallness > CameraUtility.Tallest)
            return new(0, canvas.Y - canvas.Y / ((tallness - CameraUtility.Tallest) / CameraUtility.Tallest + 1));
        return Vector2.Zero;
    }
}
