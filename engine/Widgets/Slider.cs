namespace Nightlore.Engine;

/// <summary>A value between two ends, set by dragging or with the arrow keys.</summary>
public sealed class Slider : Selectable, IInitializePotentialDrag, IDrag, IKeyHandler
{
    [Authored] private float min;
    [Authored] private float max = 1;
    [Authored] private float value;
    [Authored] private bool wholeNumbers;
    [Authored] private bool vertical;

    /// <summary>How much an arrow key changes the value. 0 means 1 for whole numbers, and otherwise a twentieth of the range.</summary>
    [Authored] private float keyStep;

    /// <summary>The bar that grows with the value, inside its parent.</summary>
    [Authored] private RectTransform? fill;

    /// <summary>The knob that is shown at the value, inside its parent.</summary>
    [Authored] private RectTransform? knob;
    [Authored] private WiredEvent<float> Changed = new();

    public WiredEvent<float> OnValueChanged => Changed;

    public float Min { get => min; set => SetEnds(value, max); }
    public float Max { get => max; set => SetEnds(min, value); }
    public float Value { get => value; set => Set(value, tells: true); }

    /// <summary>0 at one end, 1 at the other.</summary>
    public float Normalized
    {
        get => max > min ? (value - min) / (max - min) : 0;
        set => Value = min + value * (max - min);
    }

    public void SetValueWithoutNotify(float now) => Set(now, tells: false);

    public void OnInitializePotentialDrag(PointerEvent e) => e.UseDragThreshold = false;

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        OnDrag(e);
    }

    public void OnDrag(PointerEvent e)
    {
        var track = (knob ?? fill)?.Parent as RectTransform ?? SceneObject.Rect;
        if (!IsInteractable || e.Button != 0 || !ScreenMapping.TryToLocal(track, e.PressCamera, e.Position, out var local))
            return;
        var axis = vertical ? 1 : 0;
        if (track.Size[axis] > 0)
            Normalized = Math.Clamp((local[axis] - track.Rect.Min[axis]) / track.Size[axis], 0, 1);
    }

    public bool OnKey(KeyInput key)
    {
        if (key.Key is Key.Home or Key.End && IsInteractable)
        {
            if (key.IsDown)
                Value = key.Key == Key.Home ? min : max;
            return true;
        }
        var step = key.Key switch
        {
            Key.Left when !vertical => -1,
            Key.Right when !vertical => 1,
            Key.Down when vertical => -1,
            Key.Up when vertical => 1,
            _ => 0,
        };
        if (step == 0 || !IsInteractable)
            return false;
        if (key.IsDown)
            Value += step * (keyStep > 0 ? keyStep : wholeNumbers ? 1 : (max - min) / 20);
        return true;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The value in a template may be outside of the range.
        Set(value, tells: false);
        Show();
    }

    private void SetEnds(float from, float to)
    {
        (min, max) = (from, to);
        Set(value, tells: true);
        Show();
    }

    private void Set(float now, bool tells)
    {
        now = Math.Clamp(wholeNumbers ? MathF.Round(now) : now, min, Math.Max(min, max));
        if (now == value)
            return;
        value = now;
        Show();
        if (tells)
            Changed.Invoke(value);
    }

    private void Show()
    {
        var axis = vertical ? 1 : 0;
        if (fill is not null)
        {
            var end = fill.AnchorMax;
            end[axis] = Normalized;
            fill.AnchorMax = end;
        }
        if (knob is not null)
        {
            var (from, to) = (knob.AnchorMin, knob.AnchorMax);
            from[axis] = to[axis] = Normalized;
            (knob.AnchorMin, knob.AnchorMax) = (from, to);
        }
    }
}
