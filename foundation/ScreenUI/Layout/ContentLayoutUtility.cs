using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Copies and hides cells at a low cost, and computes the geometry that scrolling lists share.</summary>
public static class ContentLayoutUtility
{
    /// <summary>Hides a template that is in the same scene as its copies.</summary>
    public static void ApplyTemplateProperties(Component? template, Transform? parent)
    {
        if (template != null && StandsBeside(template, parent))
            template.SceneObject.SetActive(false);
    }

    public static T InstantiateFromTemplate<T>(T template, Transform parent) where T : Component
    {
        var copy = ObjectCopier.Copy(template, parent);
        if (!template.SceneObject.ActiveSelf && StandsBeside(template, parent))
            copy.SceneObject.SetActive(true);
        return copy;
    }

    /// <summary>Shows or hides a cell. If it has a canvas, only the canvas is disabled: the cell stays active, and nothing in it starts again.</summary>
    public static void SetActiveOnCanvasOrSceneObject(SceneObject cell, bool value)
    {
        if (cell.GetComponent<Canvas>() is not { } canvas)
        {
            cell.SetActive(value);
            return;
        }
        cell.SetActive(true);
        Show(cell, canvas, value);
    }

    public static void SetActiveOnCanvasOrSceneObject(RectTransform cell, bool value) => SetActiveOnCanvasOrSceneObject(cell.SceneObject, value);

    public static void SetActiveOrEnableCanvasOptimization(RectTransform child)
    {
        if (child.GetComponent<Canvas>() is { } canvas)
            Show(child.SceneObject, canvas, true);
        else
            child.SceneObject.SetActive(true);
    }

    public static bool IsContentActive(RectTransform cell) => cell.GetComponent<Canvas>()?.Enabled ?? cell.SceneObject.ActiveSelf;

    /// <summary>Adds the canvas by which a cell is hidden and shown.</summary>
    public static void ApplyCanvasOptimization(SceneObject cell)
    {
        cell.GetOrAddComponent<Canvas>();
        cell.GetOrAddComponent<GraphicRaycaster>();
    }

    /// <summary>Returns the upright box around a rectangle, in the space of another.</summary>
    public static Rect CalculateBounds(RectTransform transformBounds, RectTransform space)
    {
        // Parent and child are compared directly, because world coordinates far from the origin would cost precision.
        if (ReferenceEquals(transformBounds.Parent, space) && transformBounds.LocalRotation.IsIdentity)
        {
            var (at, scale) = (Flat(transformBounds.LocalPosition), Flat(transformBounds.LocalScale));
            return Around(at + transformBounds.Rect.Min * scale, at + transformBounds.Rect.Max * scale);
        }
        if (ReferenceEquals(space.Parent, transformBounds) && space.LocalRotation.IsIdentity && space.LocalScale is { X: not 0, Y: not 0 })
        {
            var (at, scale) = (Flat(space.LocalPosition), Flat(space.LocalScale));
            return Around((transformBounds.Rect.Min - at) / scale, (transformBounds.Rect.Max - at) / scale);
        }

        Span<Vector3> corners = stackalloc Vector3[4];
        transformBounds.GetWorldCorners(corners);
        return InternalGetBounds(corners, space.WorldToLocal);
    }

    public static Rect InternalGetBounds(ReadOnlySpan<Vector3> corners, in Matrix4x4 viewWorldToLocalMatrix)
    {
        var (min, max) = (new Vector2(float.PositiveInfinity), new Vector2(float.NegativeInfinity));
        foreach (var corner in corners)
        {
            var point = Flat(Vector3.Transform(corner, viewWorldToLocalMatrix));
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        }
        return Rect.FromMinMax(min, max);
    }

    public static Rect GetWorldBounds(RectTransform transformBounds)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        transformBounds.GetWorldCorners(corners);
        return InternalGetBounds(corners, Matrix4x4.Identity);
    }

    public static Rect GetLocalBounds(RectTransform transformBounds) => transformBounds.Rect;

    /// <summary>Returns where the viewport begins and ends within the content: to the right from its left edge, down from its top edge.</summary>
    public static (Vector2 Min, Vector2 Max) GetViewMinMaxInset(RectTransform viewport, RectTransform content)
    {
        var (view, own) = (CalculateBounds(viewport, content), content.Rect);
        return (new(view.X - own.X, own.YMax - view.YMax), new(view.XMax - own.X, own.YMax - view.Y));
    }

    public static (float Min, float Max) GetViewMinMaxInset(int axis, RectTransform viewport, RectTransform content)
    {
        if (axis is not (0 or 1))
            throw new IndexOutOfRangeException("Invalid Vector2 index!");
        var (min, max) = GetViewMinMaxInset(viewport, content);
        return (min[axis], max[axis]);
    }

    public static int EdgeAxis(Edge edge) => edge is Edge.Top or Edge.Bottom ? 1 : 0;

    /// <summary>True for the edges at the far end of their axis: right and top.</summary>
    public static bool EdgeEnd(Edge edge) => edge is Edge.Right or Edge.Top;

    /// <summary>Returns the anchored coordinate that puts a rectangle at a distance from its parent's edge.</summary>
    public static float GetInset(bool end, float position, float pivot, float size) =>
        end ? -position - (1 - pivot) * size : position + pivot * size;

    public static float GetInsetFromCurrentAnchors(RectTransform t, int axis) => t.AnchorMin[axis] == 1
        ? -t.AnchoredPosition[axis] - (1 - t.Pivot[axis]) * t.SizeDelta[axis]
        : t.AnchoredPosition[axis] - t.Pivot[axis] * t.SizeDelta[axis];

    public static bool IsDescendantOf(Transform selected, Transform root) => !ReferenceEquals(selected, root) && selected.IsChildOf(root);

    /// <summary>True when the pointer is on the element or on something in it.</summary>
    public static bool IsElementPartOfPointerTransform(Transform? pointerTransform, Transform element) =>
        pointerTransform != null && pointerTransform.IsChildOf(element);

    private static void Show(SceneObject cell, Canvas canvas, bool value)
    {
        if (cell.GetComponent<GraphicRaycaster>() is { } raycaster)
            raycaster.Enabled = value;
        canvas.Enabled = value;
    }

    private static bool StandsBeside(Component template, Transform? parent) =>
        template.SceneObject.Scene is { IsLoaded: true } scene && scene == parent?.SceneObject.Scene;

    private static Rect Around(Vector2 a, Vector2 b) => Rect.FromMinMax(Vector2.Min(a, b), Vector2.Max(a, b));

    private static Vector2 Flat(Vector3 point) => new(point.X, point.Y);
}
