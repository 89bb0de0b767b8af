using System.Numerics;

namespace Nightlore.Engine;

public enum ScrollbarDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,
}

/// <summary>Shows which part of some content is visible, and scrolls it.</summary>
public sealed class Scrollbar : Selectable, IInitializePotentialDrag, IBeginDrag, IDrag
{
    [Authored] private ScrollbarDirection direction = ScrollbarDirection.BottomToTop;
    [Authored] private RectTransform handle = null!;
    [Authored] private float value;
    [Authored] private float size = 0.2f;

    /// <summary>The least length of the handle, so that players can grasp it however long the content is.</summary>
    [Authored] private float minLength = 88;
    [Authored] private WiredEvent<float> Changed = new();
    private Vector2 grip;

    public WiredEvent<float> OnValueChanged => Changed;

    public float Value { get => value; set => Set(value, tells: true); }

    /// <summary>Length of the handle, as a part of the bar.</summary>
    public float Size
    {
        get => size;
        set
        {
            if (size == Math.Clamp(value, 0, 1))
                return;
            size = Math.Clamp(value, 0, 1);
            Show();
        }
    }

    private int Axis => direction is ScrollbarDirection.BottomToTop or ScrollbarDirection.TopToBottom ? 1 : 0;
    private float ShownSize =>
        handle.Parent is RectTransform { Size: var track } && track[Axis] > 0 ? Math.Max(size, Math.Min(minLength / track[Axis], 1)) : size;
    private bool IsReversed => direction is ScrollbarDirection.RightToLeft or ScrollbarDirection.TopToBottom;

    public void SetValueWithoutNotify(float now) => Set(now, tells: false);

    public void OnInitializePotentialDrag(PointerEvent e) => e.UseDragThreshold = false;

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        grip = Vector2.Zero;
        if (ScreenMapping.TryToLocal(handle, e.PressCamera, e.Position, out var local) && handle.Rect.Contains(local))
            grip = local - handle.Rect.Center;
        else
            OnDrag(e);
    }

    public void OnBeginDrag(PointerEvent e) { }

    public void OnDrag(PointerEvent e)
    {
        if (!IsInteractable || handle.Parent is not RectTransform track || !ScreenMapping.TryToLocal(track, e.PressCamera, e.Position, out var local))
            return;
        var free = track.Size[Axis] * (1 - ShownSize);
        if (free <= 0)
            return;
        var start = local[Axis] - grip[Axis] - track.Rect.Min[Axis] - track.Size[Axis] * ShownSize / 2;
        var part = Math.Clamp(start / free, 0, 1);
        Value = IsReversed ? 1 - part : part;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    protected override void OnRectChanged() => Show();

    private void Set(float now, bool tells)
    {
        now = Math.Clamp(now, 0, 1);
        if (now == value)
            return;
        value = now;
        Show();
        if (tells)
            Changed.Invoke(value);
    }

    private void Show()
    {
        var length = ShownSize;
        var start = (IsReversed ? 1 - value : value) * (1 - length);
        var (min, max) = (handle.AnchorMin, handle.AnchorMax);
        (min[Axis], max[Axis]) = (start, start + length);
        (handle.AnchorMin, handle.AnchorMax) = (min, max);
    }
}
