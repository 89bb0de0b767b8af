using System.Numerics;

namespace Nightlore.Engine;

/// <summary>A place in the hierarchy where a canvas, group or mask changes how everything below is drawn and hit.</summary>
internal sealed class DrawNode
{
    public DrawNode? Parent;
    public Canvas? Canvas;
    public CanvasGroup? Group;
    public RectMask? Mask;
    public GraphicRaycaster? Raycaster;

    /// <summary>
    /// The node whose masks also apply. Null for a canvas with its own sorting, such as a tooltip in a list: it is drawn on top, and masks above don't clip it.
    /// </summary>
    public DrawNode? MaskParent => Canvas is { OverrideSorting: true } ? null : Parent;

    private long pass = -1;
    private bool isVisible;
    private float alpha;
    private bool hasRaycaster;

    /// <summary>A group above lets touches through. This also applies to canvases in the group that have a raycaster of their own.</summary>
    private bool isPassed;

    public bool IsVisible(long currentPass)
    {
        Refresh(currentPass);
        return isVisible;
    }

    public float Alpha(long currentPass)
    {
        Refresh(currentPass);
        return alpha;
    }

    public bool TakesHits(long currentPass)
    {
        Refresh(currentPass);
        return hasRaycaster && !isPassed;
    }

    /// <summary>Reads visibility and alpha once per drawing, so that fading or hiding objects requires no new drawing order.</summary>
    private void Refresh(long currentPass)
    {
        if (pass == currentPass)
            return;
        pass = currentPass;
        (isVisible, alpha, hasRaycaster, isPassed) = Parent is { } parent
            ? (parent.IsVisible(currentPass), parent.alpha, parent.hasRaycaster, parent.isPassed)
            : (true, 1, false, false);

        if (Canvas is { } canvas)
        {
            isVisible &= canvas.IsRunning;
            hasRaycaster = Raycaster?.IsRunning ?? hasRaycaster;
        }
        if (Group is { IsRunning: true } group)
        {
            if (group.IgnoreParentGroups)
                (alpha, isPassed) = (1, false);
            alpha *= group.Alpha;
            isPassed |= !group.BlocksRaycasts;
        }
    }

    /// <summary>Whether a point of the screen is inside every mask above.</summary>
    public bool LetsThrough(Vector2 screen, Camera? camera)
    {
        for (var at = this; at is not null; at = at.MaskParent)
        {
            if (at.Mask is { IsRunning: true } mask
                && !(ScreenMapping.TryToLocal(mask.Transform, camera, screen, out var local) && mask.ClipRect.Contains(local)))
            {
                return false;
            }
        }
        return true;
    }
}

/// <summary>Drawables that are sorted together: those of a root canvas, those of a canvas with its own sorting, or one renderer in the world.</summary>
internal sealed class DrawBatch
{
    public Canvas? Root;

    /// <summary>The canvas whose own sorting began the batch: the root, or one inside it.</summary>
    public Canvas? Canvas;
    public int SortingLayer;
    public int SortingOrder;
    public int Sequence;
    public readonly List<(Drawable Drawable, DrawNode? Node)> Items = [];

    /// <summary>The object layer that a camera's culling mask must contain.</summary>
    public int Layer;
    public float Distance;
}
