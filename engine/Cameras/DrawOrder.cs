namespace Nightlore.Engine;

/// <summary>Lists what a camera or the screen shows, in drawing order. Touches are tested in the reverse order.</summary>
internal sealed class DrawOrder(CanvasTree tree)
{
    /// <summary>What the last search has found. It is searched in every frame, so it is a plain list.</summary>
    public List<DrawBatch> Visible { get; } = [];

    /// <summary>Finds what a camera shows.</summary>
    public void FindVisible(Camera camera)
    {
        Visible.Clear();
        foreach (var batch in tree.Batches)
        {
            if (batch.Root is { } root)
            {
                var isVisible = root.Mode switch
                {
                    CanvasMode.Camera => root.WorldCamera == camera,
                    CanvasMode.World => (camera.CullingMask & 1 << batch.Layer) != 0,
                    _ => false,
                };
                if (!isVisible)
                    continue;
                batch.Distance = root.Mode == CanvasMode.Camera ? root.PlaneDistance : camera.DistanceTo(root.Transform.Position);
            }
            else
            {
                if ((camera.CullingMask & 1 << batch.Layer) == 0)
                    continue;
                batch.Distance = camera.DistanceTo(batch.Items[0].Drawable.Transform.Position);
            }
            // Scenes may be placed one behind the other. A camera shows only those that its far clip plane reaches.
            if (batch.Distance <= camera.FarClipPlane || batch.Root?.Mode == CanvasMode.Camera)
                Insert(batch);
        }
    }

    /// <summary>Finds the canvases in front of the world.</summary>
    public List<DrawBatch> FindOverlays()
    {
        Visible.Clear();
        foreach (var batch in tree.Batches)
        {
            if (batch.Root is { } root && (root.Mode == CanvasMode.Overlay || root.Mode == CanvasMode.Camera && root.WorldCamera == null))
            {
                batch.Distance = 0;
                Insert(batch);
            }
        }
        return Visible;
    }

    /// <summary>
    /// Sorts without changing the order of cameras with the same depth. An insertion sort, as there are few cameras and it allocates nothing.
    /// </summary>
    public static void SortByDepth(List<Camera> cameras)
    {
        for (var i = 0; i < cameras.Count; i++)
        {
            for (var j = i; j > 0 && cameras[j].Depth < cameras[j - 1].Depth; j--)
                (cameras[j], cameras[j - 1]) = (cameras[j - 1], cameras[j]);
        }
    }

    /// <summary>Inserts a batch in drawing order: by sorting layer, sorting order, distance (far before near), then place in the hierarchy.</summary>
    private void Insert(DrawBatch batch)
    {
        var at = Visible.Count;
        while (at > 0 && Order(batch, Visible[at - 1]) < 0)
            at--;
        Visible.Insert(at, batch);
    }

    private static int Order(DrawBatch a, DrawBatch b)
    {
        if (a.SortingLayer != b.SortingLayer)
            return a.SortingLayer - b.SortingLayer;
        if (a.SortingOrder != b.SortingOrder)
            return a.SortingOrder - b.SortingOrder;
        return a.Distance != b.Distance ? b.Distance.CompareTo(a.Distance) : a.Sequence - b.Sequence;
    }
}
