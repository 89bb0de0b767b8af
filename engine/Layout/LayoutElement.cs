namespace Nightlore.Engine;

/// <summary>Sizes set by hand, which replace those that text and pictures report. -1 keeps the reported size.</summary>
public sealed class LayoutElement : LayoutBehaviour, ISizeReporter, ILayoutOptOut, ITellsLayoutChanges
{
    [Authored] private bool ignore;
    [Authored] private float minWidth = -1;
    [Authored] private float minHeight = -1;
    [Authored] private float width = -1;
    [Authored] private float height = -1;
    [Authored] private float flexibleWidth = -1;
    [Authored] private float flexibleHeight = -1;
    [Authored] private int priority = 1;

    public bool IgnoreLayout { get => ignore; set => Set(ref ignore, value); }
    public float MinWidth { get => minWidth; set => Set(ref minWidth, value); }
    public float MinHeight { get => minHeight; set => Set(ref minHeight, value); }
    public float PreferredWidth { get => width; set => Set(ref width, value); }
    public float PreferredHeight { get => height; set => Set(ref height, value); }
    public float FlexibleWidth { get => flexibleWidth; set => Set(ref flexibleWidth, value); }
    public float FlexibleHeight { get => flexibleHeight; set => Set(ref flexibleHeight, value); }
    public int LayoutPriority => priority;

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    public LayoutSize GetSize(int axis) => axis == 0 ? new(minWidth, width, flexibleWidth) : new(minHeight, height, flexibleHeight);
}
