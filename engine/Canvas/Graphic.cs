using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A rect of a canvas that draws something. It takes touches unless <see cref="RaycastTarget"/> is false.</summary>
public abstract class Graphic : Drawable
{
    [Authored] private bool raycastTarget = true;

    /// <summary>Negative values make the touched area larger than the drawing.</summary>
    [Authored] private Insets raycastPadding;

    public bool RaycastTarget { get => raycastTarget; set => raycastTarget = value; }

    protected RectTransform Rect => (RectTransform)Transform;

    protected internal override Rect Bounds => Rect.Rect;

    /// <summary>Called when a modifier of the vertices or the fill was added, removed or changed.</summary>
    public virtual void MarkVertices() { }

    /// <summary>Whether a touch hits the graphic. The point is in the graphic's own space.</summary>
    public virtual bool IsHit(Vector2 local)
    {
        var rect = Rect.Rect;
        return local.X >= rect.X + raycastPadding.Left && local.X < rect.XMax - raycastPadding.Right
            && local.Y >= rect.Y + raycastPadding.Bottom && local.Y < rect.YMax - raycastPadding.Top;
    }

    /// <summary>Makes the layout read this graphic's sizes again.</summary>
    protected void MarkLayout()
    {
        if (IsRunning)
            Host.Part<CanvasScheduler>().Mark(Rect);
    }
}
