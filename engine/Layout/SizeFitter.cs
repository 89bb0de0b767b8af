namespace Nightlore.Engine;

public enum Fit
{
    Unconstrained,
    Min,
    Preferred,
}

/// <summary>Gives its own rect the size that its content asks for.</summary>
public sealed class SizeFitter : LayoutBehaviour, ISelfPlacer, ITellsLayoutChanges
{
    [Authored] private Fit width;
    [Authored] private Fit height;

    public Fit Width { get => width; set => Set(ref width, value); }
    public Fit Height { get => height; set => Set(ref height, value); }

    public void SetLayoutHorizontal() => Apply(0, width);

    public void SetLayoutVertical() => Apply(1, height);

    protected override void OnRectChanged()
    {
        if (!Layout.IsRebuilding)
            MarkForLayout();
    }

    private void Apply(int axis, Fit fit)
    {
        if (fit == Fit.Unconstrained)
            return;
        var size = CanvasScheduler.SizeOf(Rect, axis);
        Rect.SetSizeWithCurrentAnchors(axis, fit == Fit.Min ? size.Min : size.Preferred);
    }
}
