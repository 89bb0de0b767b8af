namespace Nightlore.Engine;

/// <summary>
/// Runs the layout: once per frame for all rects that were marked, at once on request.
/// Requests made during a rebuild wait for the next pass: none is lost, and no pass is endless.
/// </summary>
public sealed class CanvasScheduler
{
    private readonly HashSet<RectTransform> marked = [];
    private readonly List<RectTransform> roots = [];
    private readonly List<ICanvasParticipant> registered = [];
    private readonly List<ICanvasParticipant> taking = [];
    private int depth;
    private bool isUpdating;

    public CanvasScheduler(Host host)
    {
        host.On(FrameStep.Layout, UpdateAllNow);
        host.ArrangementChanged += parent =>
        {
            if (parent is RectTransform rect && HasGroup(rect))
                Mark(rect);
        };
    }

    /// <summary>Layout is being calculated or placed right now.</summary>
    public bool IsRebuilding => depth > 0;

    /// <summary>Nothing waits for the next pass.</summary>
    public bool IsAtRest => marked.Count == 0 && registered.Count == 0;

    /// <summary>Requests a new layout of the topmost rect whose groups depend on this one.</summary>
    public void Mark(RectTransform? rect)
    {
        if (rect == null)
            return;
        rect.NoteLayoutChange();
        var top = rect;
        while (top.Parent is RectTransform parent && HasGroup(parent))
            top = parent;
        marked.Add(top);
    }

    /// <summary>Rebuilds everything below the rect now; may be called inside a rebuild.</summary>
    public void RebuildNow(RectTransform rect)
    {
        if (!rect.SceneObject.ActiveInHierarchy)
            return;
        depth++;
        try
        {
            // What changes from here on is for the next pass.
            var seen = rect.Host.LayoutChanges;
            Measure(rect.SceneObject, 0);
            Place(rect.SceneObject, 0);
            Measure(rect.SceneObject, 1);
            Place(rect.SceneObject, 1);
            Remember(rect.SceneObject, seen);
        }
        finally
        {
            depth--;
        }
    }

    /// <summary>The next pass calls the participant at each of its steps.</summary>
    public void Register(ICanvasParticipant participant) => Add(registered, participant);

    public void Unregister(ICanvasParticipant participant) => registered.Remove(participant);

    /// <summary>One whole canvas pass, as every frame has it.</summary>
    public void UpdateAllNow()
    {
        if (IsRebuilding || isUpdating || IsAtRest)
            return;

        isUpdating = true;
        try
        {
            Take(registered);
            taking.Sort(static (a, b) => DepthOf(a.Transform) - DepthOf(b.Transform));
            Rebuild(CanvasStep.BeforeLayout);
            RebuildMarked();
            Rebuild(CanvasStep.Layout);
            Rebuild(CanvasStep.AfterLayout);
            Tell(static (x, _) => x.LayoutComplete());
            Rebuild(CanvasStep.BeforeDraw);
            Tell(static (x, _) => x.GraphicUpdateComplete());
        }
        finally
        {
            taking.Clear();
            isUpdating = false;
        }
    }

    /// <summary>
    /// Returns the size that the rect's active components ask for on an axis. Unset values count as 0, and the preferred size is at least the minimum.
    /// </summary>
    public static LayoutSize SizeOf(RectTransform rect, int axis)
    {
        var (min, preferred, flexible) = (0f, 0f, 0f);
        var (minPriority, preferredPriority, flexiblePriority) = (int.MinValue, int.MinValue, int.MinValue);
        var components = rect.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ISizeReporter reporter || !components[i].IsActiveAndEnabled)
                continue;
            var size = reporter.GetSize(axis);
            Choose(size.Min, reporter.LayoutPriority, ref min, ref minPriority);
            Choose(size.Preferred, reporter.LayoutPriority, ref preferred, ref preferredPriority);
            Choose(size.Flexible, reporter.LayoutPriority, ref flexible, ref flexiblePriority);
        }
        return new(min, Math.Max(min, preferred), flexible);
    }

    public static bool HasGroup(RectTransform rect)
    {
        var components = rect.SceneObject.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is IChildPlacer && components[i].IsActiveAndEnabled)
                return true;
        }
        return false;
    }

    private static void Choose(float value, int priority, ref float best, ref int bestPriority)
    {
        if (value < 0 || priority < bestPriority)
            return;
        best = priority > bestPriority ? value : Math.Max(best, value);
        bestPriority = priority;
    }

    private void RebuildMarked()
    {
        roots.AddRange(marked);
        marked.Clear();
        roots.Sort(static (a, b) => DepthOf(a) - DepthOf(b));
        foreach (var root in roots)
        {
            if (!root.IsDestroyed)
                RebuildNow(root);
        }
        roots.Clear();
    }

    private static void Measure(SceneObject item, int axis)
    {
        var transform = item.Transform;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            var child = transform.GetChild(i).SceneObject;
            if (child.ActiveInHierarchy && IsDue(child.Transform))
                Measure(child, axis);
        }

        var components = item.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ISizeReporter reporter || !components[i].IsActiveAndEnabled)
                continue;
            try
            {
                if (axis == 0)
                    reporter.CalculateLayoutInputHorizontal();
                else
                    reporter.CalculateLayoutInputVertical();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Measuring {components[i]}");
            }
        }
    }

    private static void Place(SceneObject item, int axis)
    {
        PlaceBy<ISelfPlacer>(item, axis);
        PlaceBy<IChildPlacer>(item, axis);
        var transform = item.Transform;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            var child = transform.GetChild(i).SceneObject;
            if (child.ActiveInHierarchy && IsDue(child.Transform))
                Place(child, axis);
        }
    }

    private static bool IsDue(Transform transform)
    {
        ref var cache = ref transform.Layout;
        return !cache.CanSkip || cache.Changed > cache.Seen || transform is RectTransform rect && rect.Size != cache.Size;
    }

    private static void Remember(SceneObject item, int seen)
    {
        var transform = item.Transform;
        var canSkip = true;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            var child = transform.GetChild(i);
            if (!child.SceneObject.ActiveInHierarchy)
                continue;
            if (IsDue(child))
                Remember(child.SceneObject, seen);
            canSkip &= child.Layout.CanSkip;
        }

        var components = item.Components;
        for (var i = 0; i < components.Count && canSkip; i++)
            canSkip = components[i] is not (ISizeReporter or IPlacer or ILayoutOptOut) or ITellsLayoutChanges;
        (transform.Layout.Seen, transform.Layout.CanSkip) = (seen, canSkip);
        transform.Layout.Size = transform is RectTransform rect ? rect.Size : default;
    }

    private static void PlaceBy<T>(SceneObject item, int axis) where T : IPlacer
    {
        var components = item.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not T placer || !components[i].IsActiveAndEnabled)
                continue;
            try
            {
                if (axis == 0)
                    placer.SetLayoutHorizontal();
                else
                    placer.SetLayoutVertical();
            }
            catch (Exception e)
            {
                Log.Exception(e, $"Placing by {components[i]}");
            }
        }
    }

    private static void Add(List<ICanvasParticipant> list, ICanvasParticipant participant)
    {
        if (!list.Contains(participant))
            list.Add(participant);
    }

    private void Take(List<ICanvasParticipant> waiting)
    {
        taking.Clear();
        taking.AddRange(waiting);
        waiting.Clear();
    }

    private void Rebuild(CanvasStep step) => Tell(static (x, step) => x.Rebuild(step), step);

    private void Tell(Action<ICanvasParticipant, CanvasStep> tell, CanvasStep step = default)
    {
        for (var i = 0; i < taking.Count; i++)
        {
            if (taking[i].Live() is not { } participant)
                continue;
            try
            {
                tell(participant, step);
            }
            catch (Exception e)
            {
                Log.Exception(e, $"{participant} in the canvas pass");
            }
        }
    }

    private static int DepthOf(Transform transform)
    {
        var depth = 0;
        for (var at = transform; at is not null; at = at.Parent)
            depth++;
        return depth;
    }
}
