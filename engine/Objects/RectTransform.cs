using System.Numerics;

namespace Nightlore.Engine;

/// <summary>
/// A transform with a size, held by anchors within its parent's rect. y grows upwards.
/// size = parent size x (anchor max - anchor min) + size delta. A read after a write is always right, for descendants too.
/// </summary>
public sealed class RectTransform : Transform
{
    private Vector2 anchorMin = new(0.5f);
    private Vector2 anchorMax = new(0.5f);
    private Vector2 pivot = new(0.5f);
    private Vector2 anchoredPosition;
    private Vector2 sizeDelta = new(100);
    private float depth;
    private Vector2 size = new(100);
    private Vector2 toldSize = new(100);

    public Vector2 AnchorMin { get => anchorMin; set => Write(ref anchorMin, value, nameof(AnchorMin)); }
    public Vector2 AnchorMax { get => anchorMax; set => Write(ref anchorMax, value, nameof(AnchorMax)); }
    public Vector2 SizeDelta { get => sizeDelta; set => Write(ref sizeDelta, value, nameof(SizeDelta)); }

    public Vector2 Pivot
    {
        get => pivot;
        set
        {
            if (!Write(ref pivot, value, nameof(Pivot)))
                return;
            MarkChildrenMoved();
        }
    }

    /// <summary>The position of the pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set
        {
            if (anchoredPosition == value || !IsFinite(new(value, 0), nameof(AnchoredPosition)))
                return;
            anchoredPosition = value;
            MarkMoved();
        }
    }

    public Vector3 AnchoredPosition3D
    {
        get => new(anchoredPosition, depth);
        set
        {
            AnchoredPosition = new(value.X, value.Y);
            if (depth == value.Z || !float.IsFinite(value.Z))
                return;
            depth = value.Z;
            MarkMoved();
        }
    }

    public Vector2 Size => size;
    public float Width => size.X;
    public float Height => size.Y;

    /// <summary>The rect in its own space: the pivot is the origin.</summary>
    public Rect Rect => new(-pivot.X * size.X, -pivot.Y * size.Y, size.X, size.Y);

    /// <summary>From the lower left anchor to the lower left corner.</summary>
    public Vector2 OffsetMin
    {
        get => anchoredPosition - sizeDelta * pivot;
        set
        {
            var delta = value - OffsetMin;
            SizeDelta -= delta;
            AnchoredPosition += delta * (Vector2.One - pivot);
        }
    }

    /// <summary>From the upper right anchor to the upper right corner.</summary>
    public Vector2 OffsetMax
    {
        get => anchoredPosition + sizeDelta * (Vector2.One - pivot);
        set
        {
            var delta = value - OffsetMax;
            SizeDelta += delta;
            AnchoredPosition += delta * pivot;
        }
    }

    public override Vector3 LocalPosition
    {
        get => new(AnchorPoint + anchoredPosition, depth);
        set
        {
            if (IsFinite(value, nameof(LocalPosition)))
                AnchoredPosition3D = new(new Vector2(value.X, value.Y) - AnchorPoint, value.Z);
        }
    }

    private Vector2 ParentSize => Parent is RectTransform parent ? parent.size : Vector2.Zero;

    /// <summary>The point from which the anchored position is measured, in the parent's space.</summary>
    private Vector2 AnchorPoint => Parent is RectTransform parent
        ? parent.size * (anchorMin + (anchorMax - anchorMin) * pivot - parent.pivot)
        : Vector2.Zero;

    /// <summary>Fills the parent, less the insets.</summary>
    public void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0)
    {
        AnchorMin = Vector2.Zero;
        AnchorMax = Vector2.One;
        OffsetMin = new(left, bottom);
        OffsetMax = new(-right, -top);
    }

    /// <summary>Sets the size on one axis (0 horizontal, 1 vertical) without changing the anchors.</summary>
    public void SetSizeWithCurrentAnchors(int axis, float value)
    {
        var delta = sizeDelta;
        delta[axis] = value - ParentSize[axis] * (anchorMax[axis] - anchorMin[axis]);
        SizeDelta = delta;
    }

    /// <summary>Anchors one axis to a side of the parent, with a distance and a size.</summary>
    public void SetInsetAndSizeFromParentEdge(Edge edge, float inset, float length)
    {
        var axis = edge is Edge.Top or Edge.Bottom ? 1 : 0;
        var isEnd = edge is Edge.Top or Edge.Right;
        var (min, max, delta, position) = (anchorMin, anchorMax, sizeDelta, anchoredPosition);
        min[axis] = max[axis] = isEnd ? 1 : 0;
        delta[axis] = length;
        position[axis] = isEnd ? -inset - length * (1 - pivot[axis]) : inset + length * pivot[axis];

        AnchorMin = min;
        AnchorMax = max;
        AnchoredPosition = position;
        SizeDelta = delta;
    }

    /// <summary>Lower left, upper left, upper right, lower right.</summary>
    public void GetLocalCorners(Span<Vector3> corners)
    {
        var rect = Rect;
        corners[0] = new(rect.X, rect.Y, 0);
        corners[1] = new(rect.X, rect.YMax, 0);
        corners[2] = new(rect.XMax, rect.YMax, 0);
        corners[3] = new(rect.XMax, rect.Y, 0);
    }

    public void GetWorldCorners(Span<Vector3> corners)
    {
        GetLocalCorners(corners);
        var matrix = LocalToWorld;
        for (var i = 0; i < 4; i++)
            corners[i] = Vector3.Transform(corners[i], matrix);
    }

    internal override void ParentSizeChanged()
    {
        MarkMoved();
        UpdateSize();
        TellSizeChanged();
    }

    internal override void CopyPlace(Transform source)
    {
        base.CopyPlace(source);
        if (source is RectTransform rect)
        {
            (anchorMin, anchorMax, pivot, sizeDelta) = (rect.anchorMin, rect.anchorMax, rect.pivot, rect.sizeDelta);
            (anchoredPosition, depth, size, toldSize) = (rect.anchoredPosition, rect.depth, rect.size, rect.size);
        }
        else
        {
            (anchoredPosition, depth) = (new(source.LocalPosition.X, source.LocalPosition.Y), source.LocalPosition.Z);
        }
    }

    private bool Write(ref Vector2 field, Vector2 value, string property)
    {
        if (field == value || !IsFinite(new(value, 0), property))
            return false;
        field = value;
        MarkMoved();
        UpdateSize();
        if (toldSize != size)
        {
            NoteLayoutChange();
            TellSizeChanged();
        }
        return true;
    }

    /// <summary>Updates all sizes of the subtree before any change is reported.</summary>
    private void UpdateSize()
    {
        var now = ParentSize * (anchorMax - anchorMin) + sizeDelta;
        if (now == size)
            return;
        size = now;
        MarkChildrenMoved();
        for (var i = 0; i < ChildCount; i++)
            (GetChild(i) as RectTransform)?.UpdateSize();
    }

    private void MarkChildrenMoved()
    {
        for (var i = 0; i < ChildCount; i++)
            ((GetChild(i) as RectTransform))?.MarkMoved();
    }

    private void TellSizeChanged()
    {
        if (toldSize == size)
            return;
        toldSize = size;
        if (SceneObject.ActiveInHierarchy)
            SceneObject.Broadcast(Callbacks.RectChanged);
        for (var i = 0; i < ChildCount; i++)
            (GetChild(i) as RectTransform)?.TellSizeChanged();
    }
}

public enum Edge
{
    Left = 0,
    Right = 1,
    Top = 2,
    Bottom = 3,
}
