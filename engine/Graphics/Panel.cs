namespace Nightlore.Engine;

/// <summary>A shape of the theme: card, button, track, cell. It follows the state of the selectable above it.</summary>
public sealed class Panel : Graphic, ISelectionDisplay
{
    /// <summary>A panel counts as the frame of its button if it has at least this part of the button's width and height.</summary>
    private const float MinFramed = 0.8f;

    [Authored] private string style = "panel";
    private PanelStyle? current;
    private Gradient? fill;
    private Gradient? light;
    private SelectionState state;

    public string Style
    {
        get => style;
        set
        {
            if (style == value)
                return;
            style = value;
            Restyle();
        }
    }

    /// <summary>The colour at the lower edge, for pictures that fade into the panel.</summary>
    public Color? Ground => Current.Fill is [.., var lowest] ? lowest : null;

    protected internal override Rect Bounds
    {
        get
        {
            var around = Math.Max(Current.Shadow is { } shadow ? shadow.Blur + shadow.Drop : 0, Current.Glow?.Blur ?? 0);
            return Rect.Rect.Grow(around);
        }
    }

    internal Corners Corners => CornersOf(Current, Rect.Rect);

    private PanelStyle Current
    {
        get
        {
            if (current is null)
                Restyle();
            return current!;
        }
    }

    /// <summary>Returns the outermost panel of the selected object; null if that covers only a part of the object, such as a mark in a corner.</summary>
    internal static Panel? FramingOf(SceneObject selected)
    {
        if (selected.GetComponentInChildren<Panel>() is not { IsRunning: true } panel)
            return null;
        var (own, whole) = (panel.Rect.Size, selected.Rect.Size);
        return own.X > whole.X * MinFramed && own.Y > whole.Y * MinFramed ? panel : null;
    }

    public void ShowState(SelectionState now, bool isInstant)
    {
        if (state == now && current is not null)
            return;
        state = now;
        Restyle();
    }

    protected override void OnCreated() => Host.Part<Theme>().Changed += Restyle;

    protected override void OnDestroyed() => Host.Part<Theme>().Changed -= Restyle;

    protected internal override void Draw(Painter painter)
    {
        var shown = Current;
        var rect = Rect.Rect;
        if (shown.Sink is { } sink)
            rect = rect with { Y = rect.Y - sink };
        var corners = CornersOf(shown, rect);

        if (shown.Shadow is { } shadow)
            painter.DrawShadow(rect with { Y = rect.Y - shadow.Drop }, corners, shadow.Blur, shadow.Color * Color);
        if (shown.Glow is { } glow)
            painter.DrawShadow(rect, corners, glow.Blur, glow.Color * Color);
        if (fill is not null)
            painter.FillRounded(rect, corners, new Fill(Color, fill));
        else if (shown.Fill is [var plain, ..])
            painter.FillRounded(rect, corners, plain * Color);
        if (shown.LitEdge is { } width)
            DrawLight(painter, rect, corners, width, shown.LitColor ?? Color.White);
        if (shown.Border is { } border && shown.BorderWidth is { } line)
            painter.DrawBorder(rect, corners, line, border * Color);
    }

    /// <summary>A bright bar at the top centre and the light that falls from it.</summary>
    private void DrawLight(Painter painter, Rect rect, Corners corners, float width, Color color)
    {
        width = Math.Min(width, rect.Width / 2);
        light ??= Gradient.Radial(new(0.5f, 1), 0.5f, color.WithAlpha(0.42f), color.WithAlpha(0.12f), color.WithAlpha(0));

        // Near the corners, the light has the panel's shape. A clip would be slower, and its edge differs if only a part is repainted.
        var reach = width * 1.6f;
        if (reach + Math.Max(corners.TopLeft, corners.TopRight) > rect.Width / 2)
            reach = rect.Width / 2;
        else
            corners = 0;
        var area = new Rect(rect.Center.X - reach, rect.Y, 2 * reach, rect.Height);
        if (reach + Math.Max(corners.BottomLeft, corners.BottomRight) < rect.Height)
            (area, corners) = (new(area.X, rect.YMax - reach, area.Width, reach), Corners.Top(corners.TopLeft));
        painter.FillRounded(area, corners, new Fill(Color, light));
        var height = width > 100 ? 8 : 6;
        painter.FillRounded(new(rect.Center.X - width / 2, rect.YMax - height, width, height), new(0, 0, height / 2, height / 2),
            Color.Lerp(color, Color.White, 0.35f) * Color);
    }

    internal static Corners CornersOf(PanelStyle style, Rect rect)
    {
        if (style.Pill == true)
            return Math.Min(rect.Width, rect.Height) / 2;
        if (style.Arch == true)
            return new(rect.Width / 2, rect.Width / 2, rect.Width * 0.18f, rect.Width * 0.18f);
        return Math.Min(style.Radius ?? 0, Math.Min(rect.Width, rect.Height) / 2);
    }

    private void Restyle()
    {
        current = Host.Part<Theme>().Panel(style).In(state);
        fill = current.Fill is { Length: > 1 } colors ? Gradient.Linear(new(0, 1), new(0, 0), colors) : null;
        light = null;
    }
}
