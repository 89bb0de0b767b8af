namespace Nightlore.Engine;

/// <summary>Clips everything below it to its rect, including figures and particles. What is cut off takes no touches.</summary>
public sealed class RectMask : Component
{
    [Authored] private Insets padding;

    /// <summary>Corner radius; 0 is a plain rect.</summary>
    [Authored] private float radius;

    /// <summary>The panel style whose shape is used for clipping, such as an arch.</summary>
    [Authored] private string? shape;

    /// <summary>While this object uses the whole of a wide window, nothing is clipped at the sides.</summary>
    [Authored] private TakesWindow? taker;

    public float Radius { get => radius; set => radius = value; }

    public string? Shape { get => shape; set => shape = value; }

    internal Corners Corners => shape is null ? new(radius) : Panel.CornersOf(Host.Part<Theme>().Panel(shape), ClipRect);

    public Rect ClipRect
    {
        get
        {
            var rect = SceneObject.Rect.Rect;
            var beside = taker is { IsRunning: true, IsCovered: false } ? GameScreen.MaxBeside : 0;
            return new(rect.X + padding.Left - beside, rect.Y + padding.Bottom, Math.Max(0, rect.Width - padding.Horizontal + 2 * beside),
                Math.Max(0, rect.Height - padding.Vertical));
        }
    }

    protected override void OnEnabled() => Host.Part<CanvasTree>().Invalidate();

    protected override void OnDisabled() => Host.Part<CanvasTree>().Invalidate();
}
