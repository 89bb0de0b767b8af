using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A line icon of the theme, drawn on a grid of 48 units with round ends.</summary>
public sealed class Icon : Graphic, ISelectionDisplay, ISizeReporter, ITellsLayoutChanges
{
    private const float Grid = 48;

    [Authored] private string icon = "star";
    [Authored] private float width = 3;

    /// <summary>Opacity of the soft fill under the lines.</summary>
    [Authored] private float tint;

    /// <summary>Text style whose colours the icon follows; its own colour when empty.</summary>
    [Authored] private string? style;
    private VectorPath? path;
    private Color current = Color.White;
    private SelectionState state;

    public string IconName
    {
        get => icon;
        set
        {
            if (icon == value)
                return;
            icon = value;
            path?.Dispose();
            path = null;
        }
    }

    public string? Style
    {
        get => style;
        set
        {
            style = value;
            ShowState(state, isInstant: true);
        }
    }

    public float Tint { get => tint; set => tint = value; }
    public int LayoutPriority => 0;

    public void CalculateLayoutInputHorizontal() { }

    public void CalculateLayoutInputVertical() { }

    public LayoutSize GetSize(int axis) => new(0, Grid, -1);

    public void ShowState(SelectionState now, bool isInstant)
    {
        state = now;
        if (style is not null)
            current = Host.Part<Theme>().Text(style).ColorIn(now);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowState(state, true);
    }

    protected override void OnDestroyed() => path?.Dispose();

    protected internal override void Draw(Painter painter)
    {
        path ??= VectorPath.FromSvg(Host.Part<Theme>().Icon(icon), Grid);
        var rect = Rect.Rect;
        var scale = Math.Min(rect.Width, rect.Height) / Grid;
        painter.Transform(new Matrix3x2(scale, 0, 0, scale, rect.Center.X - Grid * scale / 2, rect.Center.Y - Grid * scale / 2));
        var color = current * Color;
        if (tint > 0)
            painter.FillPath(path, color.WithAlpha(color.A * tint));
        painter.StrokePath(path, width, color);
    }
}
