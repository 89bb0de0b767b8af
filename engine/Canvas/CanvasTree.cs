namespace Nightlore.Engine;

/// <summary>Everything that is drawn, in drawing order. Touches are tested in the reverse order.</summary>
public sealed class CanvasTree
{
    private readonly Host host;
    private readonly HashSet<Canvas> canvases = [];
    private readonly HashSet<Drawable> drawables = [];
    private readonly List<DrawBatch> batches = [];
    private readonly Stack<DrawBatch> freeBatches = new();
    private readonly Stack<DrawNode> freeNodes = new();
    private readonly List<DrawNode> nodes = [];
    private readonly List<SceneObject> roots = [];
    private bool isStale = true;
    private long pass;

    public CanvasTree(Host host)
    {
        this.host = host;
        host.ArrangementChanged += _ => Invalidate();
        host.On(FrameStep.LateStarts, FollowCameras);
    }

    /// <summary>Marks the order as outdated, so that it is built again before the next drawing.</summary>
    public void Invalidate()
    {
        isStale = true;
        NoteReach();
    }

    /// <summary>Grows whenever the player may have come to reach other things than before.</summary>
    internal long Changes { get; private set; }

    /// <summary>Called when an object begins or ceases to be seen, or to take touches, without a change of the order.</summary>
    internal void NoteReach() => Changes++;

    internal void Add(Canvas canvas)
    {
        canvases.Add(canvas);
        Invalidate();
    }

    internal void Remove(Canvas canvas)
    {
        canvases.Remove(canvas);
        Invalidate();
    }

    internal void Add(Drawable drawable)
    {
        drawables.Add(drawable);
        Invalidate();
    }

    internal void Remove(Drawable drawable)
    {
        drawables.Remove(drawable);
        Invalidate();
    }

    internal void FitAll()
    {
        foreach (var canvas in canvases.ToArray())
            canvas.FitToDisplay();
    }

    /// <summary>Runs when all cameras have their places for this frame.</summary>
    private void FollowCameras()
    {
        var followers = host.Lists.Take<Canvas>();
        foreach (var canvas in canvases)
        {
            if (canvas.Mode == CanvasMode.Camera)
                followers.Add(canvas);
        }
        foreach (var canvas in followers)
            canvas.FollowCamera();
        host.Lists.Give(followers);
    }

    /// <summary>Returns a new number. Each node reads its visibility and alpha once per number.</summary>
    internal long NextPass() => ++pass;

    internal List<DrawBatch> Batches
    {
        get
        {
            if (isStale)
                Rebuild();
            return batches;
        }
    }

    private void Rebuild()
    {
        isStale = false;
        Clear();
        FindRoots();
        foreach (var root in roots)
            Walk(root, null, null);
        roots.Clear();
    }

    private void Clear()
    {
        foreach (var node in nodes)
        {
            (node.Parent, node.Canvas, node.Group, node.Mask, node.Raycaster) = (null, null, null, null, null);
            freeNodes.Push(node);
        }
        nodes.Clear();
        foreach (var batch in batches)
        {
            batch.Items.Clear();
            (batch.Root, batch.Canvas) = (null, null);
            freeBatches.Push(batch);
        }
        batches.Clear();
    }

    private void FindRoots()
    {
        foreach (var scene in host.Scenes.All)
        {
            foreach (var root in scene.Roots)
            {
                if (root.ActiveInHierarchy)
                    roots.Add(root);
            }
        }
    }

    private void Walk(SceneObject item, DrawNode? above, DrawBatch? batch)
    {
        var node = above;
        Canvas? canvas = null;
        CanvasGroup? group = null;
        RectMask? mask = null;
        GraphicRaycaster? raycaster = null;
        var components = item.Components;
        for (var i = 0; i < components.Count; i++)
        {
            switch (components[i])
            {
                case Canvas found: canvas = found; break;
                case CanvasGroup found: group = found; break;
                case RectMask found: mask = found; break;
                case GraphicRaycaster found: raycaster = found; break;
            }
        }

        if (canvas is not null || group is not null || mask is not null)
        {
            node = freeNodes.TryPop(out var free) ? free : new();
            nodes.Add(node);
            (node.Parent, node.Canvas, node.Group, node.Mask, node.Raycaster) = (above, canvas, group, mask, raycaster);
        }
        if (canvas is not null && (batch is null || canvas.OverrideSorting))
        {
            batch = NewBatch(batch?.Root ?? canvas, canvas.SortingLayer, canvas.SortingOrder, item.Layer);
            batch.Canvas = canvas;
        }

        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not Drawable { IsRunning: true } drawable)
                continue;
            if (drawable is WorldRenderer renderer && (batch is null || item.Layer != Layers.UI))
                NewBatch(null, renderer.SortingLayer, renderer.SortingOrder, item.Layer).Items.Add((drawable, null));
            else
                batch?.Items.Add((drawable, node));
        }

        var transform = item.Transform;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            var child = transform.GetChild(i).SceneObject;
            if (child.ActiveInHierarchy)
                Walk(child, node, batch);
        }
    }

    private DrawBatch NewBatch(Canvas? root, int sortingLayer, int order, int layer)
    {
        var batch = freeBatches.TryPop(out var free) ? free : new();
        (batch.Root, batch.SortingLayer, batch.SortingOrder, batch.Layer) = (root, sortingLayer, order, layer);
        batch.Sequence = batches.Count;
        batches.Add(batch);
        return batch;
    }
}
