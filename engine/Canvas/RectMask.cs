namespace Nightlore.Engine;

/// <summary>Clips everything below it to its rect, figures and particles too, and keeps touches out of what is cut off.</summary>
public sealed class RectMask : Component
{
    [Authored] private Insets padding;

    /// <summary>Corner radius; 0 is a plain rect.</summary>
    [Authored] private float radius;

    /// <summary>A panel style whose shape cuts, such as the arch in which people live.</summary>
    [Authored] private string? shape;

    /// <summary>While it takes a wide window, nothing is cut at the sides.</summary>
    [Authored] private TakesWindow? taker;

    public float Radius { get => radius; set => radius = value; }

    public string? Shape { get => shape; set => shape = value; }

    internal Corners Corners => shape is null ? new(radius) : Panel.CornersOf(Host.Part<Theme>().Panel(shape), ClipRect);

    public Rect ClipRect
    {
        get
        {
            var rect = SceneObject.Rect.Rect;
            var beside = taker is { IsRunning: true, IsCovered: false } ? GameScreen.MostBeside : 0;
            return new(rect.X + padding.Left - beside, rect.Y + padding.Bottom, Math.Max(0, rect.Width - padding.Horizontal + 2 * beside), Math.Max(0, rect.Height - padding.Vertical));
        }
    }

    protected override void OnEnabled() => Host.Part<CanvasTree>().Invalidate();

    protected override void OnDisabled() => Host.Part<CanvasTree>().Invalidate();
}
