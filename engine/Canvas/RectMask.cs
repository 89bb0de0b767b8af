namespace Nightlore.Engine;

/// <summary>Clips everything below it to its rect, figures and particles too, and keeps touches out of what is cut off.</summary>
public sealed class RectMask : Component
{
    [Authored] private Insets padding;

    /// <summary>Corner radius; 0 is a plain rect.</summary>
    [Authored] private float radius;

    public Insets Padding { get => padding; set => padding = value; }
    public float Radius { get => radius; set => radius = value; }

    public Rect ClipRect
    {
        get
        {
            var rect = SceneObject.Rect.Rect;
            return new(rect.X + padding.Left, rect.Y + padding.Bottom, Math.Max(0, rect.Width - padding.Horizontal), Math.Max(0, rect.Height - padding.Vertical));
        }
    }

    protected override void OnEnabled() => Host.Part<CanvasTree>().Invalidate();

    protected override void OnDisabled() => Host.Part<CanvasTree>().Invalidate();
}
