using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// What one target shows, the screen or a texture: all items in drawing order, each with the hashes and bounds of its shapes.
/// Finds what changed since the last painting, so that only those parts are painted again.
/// </summary>
internal sealed class DisplayList
{
    private readonly PaintTrace trace = new();
    private readonly TracePainter tracer = new();
    private readonly DirtyRegionClip clip = new();
    private readonly Dictionary<(object, Camera?), int> formerIndices = [];
    private readonly List<View> views = [];
    private List<Entry> entries = [];
    private List<Entry> formerEntries = [];
    private List<TracedShape> shapes = [];
    private List<TracedShape> formerShapes = [];

    /// <summary>False if an error ended the frame before everything was listed: then the next frame can't be compared with this one.</summary>
    private bool isComplete;
    private bool wasComplete;

    /// <summary>The x coordinate of the target's left edge, in units.</summary>
    public float Left { get; set; }

    /// <summary>The parts of the target that are to be painted again.</summary>
    public DirtyRegion DirtyRegion { get; } = new();

    /// <summary>Starts to list what the target shows now.</summary>
    public void Start()
    {
        (entries, formerEntries) = (formerEntries, entries);
        (wasComplete, isComplete) = (isComplete, false);
        entries.Clear();
        views.Clear();
    }

    /// <summary>Removes everything that was listed for this frame and the one before.</summary>
    public void Clear()
    {
        Start();
        Start();
    }

    /// <summary>Starts the list of items that this camera sees, or without a camera, of those that are drawn directly on the screen.</summary>
    /// <param name="area">The part of the target that the camera draws to.</param>
    public void AddView(Camera? camera, in Matrix4x4 toTarget, Rect area) => views.Add(new(camera, toTarget, area));

    public void AddBackground(Color color)
    {
        views[^1] = views[^1] with { Background = color };
        entries.Add(new((object?)views[^1].Camera ?? this, views[^1].Camera, views.Count - 1));
    }

    /// <summary>Adds an action that draws on the target. Pass the same delegate in every frame, or it counts as a new item.</summary>
    public void Add(Action<Painter> draw) => entries.Add(new(draw, views[^1].Camera, views.Count - 1));

    /// <param name="tops">Only these and the objects below them are added; everything if null.</param>
    public void Add(DrawBatch batch, long pass, List<AboveRing>? tops = null)
    {
        // Neighbours mostly belong to the same node, so its opacity is only read when the node changes.
        var (last, alpha) = (default(DrawNode), 1f);
        foreach (var (drawable, node) in batch.Items)
        {
            if (tops?.Exists(x => drawable.Transform.IsChildOf(x.Transform)) == false)
                continue;
            if (node != last)
                (last, alpha) = (node, node is null ? 1 : node.IsVisible(pass) ? node.Alpha(pass) : 0);
            if (alpha > 0)
                entries.Add(new(drawable, views[^1].Camera, views.Count - 1) { Node = node, Opacity = alpha == 1 || drawable is Graphic ? alpha : 1 });
        }
    }

    /// <summary>Finds the parts of the target that look different from what was listed the last time.</summary>
    /// <param name="target">All pixels of the target.</param>
    /// <param name="isNew">Whether the target no longer contains the last picture.</param>
    public void FindChanges(SKRectI target, float pixelsPerUnit, bool isNew)
    {
        LoadPixels();
        (shapes, formerShapes) = (formerShapes, shapes);
        tracer.Begin(trace, target, pixelsPerUnit, shapes, Left);
        try
        {
            Trace();
        }
        finally
        {
            tracer.End();
        }

        DirtyRegion.Clear(target);
        if (isNew || !wasComplete)
            DirtyRegion.Add(target);
        else
            Compare();
        formerEntries.Clear();
        isComplete = true;
    }

    /// <summary>Paints on the surface what <see cref="FindChanges"/> found.</summary>
    public void PaintChanges(CanvasPainter painter, SKSurface surface, float pixelsPerUnit, bool hasGpu)
    {
        if (DirtyRegion.IsEmpty)
            return;
        if (surface.Context is null)
        {
            for (var rects = CollectionsMarshal.AsSpan(DirtyRegion.Rects); !rects.IsEmpty; rects = CollectionsMarshal.AsSpan(clip.Remaining))
            {
                clip.Begin(surface, rects);
                try
                {
                    Paint(painter, surface, pixelsPerUnit, hasGpu, CollectionsMarshal.AsSpan(clip.Rects), clip);
                }
                finally
                {
                    clip.End();
                }
            }
            return;
        }

        for (var i = 0; i < DirtyRegion.Rects.Count; i++)
        {
            var whole = WithWholeShapes(DirtyRegion.Rects[i]);
            if (whole == DirtyRegion.Rects[i])
                continue;

            // Adding it removes the smaller part that it contains. As it may touch other shapes now, all parts are checked again.
            DirtyRegion.Add(whole);
            i = -1;
        }
        foreach (var part in DirtyRegion.Rects)
        {
            var saves = surface.Canvas.Save();
            try
            {
                surface.Canvas.ClipRect(part);
                Paint(painter, surface, pixelsPerUnit, hasGpu, [part], null);
            }
            finally
            {
                surface.Canvas.RestoreToCount(saves);
            }
        }
    }

    /// <summary>
    /// Extends a part by all shapes with soft or turned edges that it touches, because OpenGL paints such edges differently when it paints only a part of them.
    /// </summary>
    private SKRectI WithWholeShapes(SKRectI part)
    {
        var whole = part;
        foreach (ref readonly var shape in CollectionsMarshal.AsSpan(shapes))
        {
            if (shape.NeedsFullRepaint && shape.Bounds.ToPixels() is var box && box.IntersectsWith(part))
                whole = SKRectI.Union(whole, box);
        }
        return SKRectI.Intersect(whole, DirtyRegion.Bounds);
    }

    private void Paint(CanvasPainter painter, SKSurface surface, float pixelsPerUnit, bool hasGpu, ReadOnlySpan<SKRectI> rects, DirtyRegionClip? clip)
    {
        painter.Begin(surface.Canvas, DirtyRegion.Bounds, pixelsPerUnit, hasGpu, Left);
        painter.DirtyRects = clip?.Rects;
        try
        {
            painter.Save();
            clip?.Start();
            clip?.Apply();
            painter.Clear(Color.Clear);
            painter.Restore();
            Draw(painter, rects, clip);
        }
        finally
        {
            painter.End();
        }
    }

    /// <summary>Starts to read all pictures that are shown now but not in memory, so that they are read in parallel. Drawing one would wait for it.</summary>
    private void LoadPixels()
    {
        if (!Texture.AnyUnloaded)
            return;
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries))
        {
            if (entry.Item is Drawable { ShownTexture: { IsUnloaded: true } picture } drawable
                && IsInSight(drawable, ToTarget(drawable, views[entry.View]), views[entry.View].Area))
            {
                picture.LoadPixels();
            }
        }
    }

    /// <summary>Records every item in the trace, in the order in which they are painted.</summary>
    private void Trace()
    {
        var (view, node, mask) = (-1, default(DrawNode), default(DrawNode));
        var all = CollectionsMarshal.AsSpan(views);
        foreach (ref var entry in CollectionsMarshal.AsSpan(entries))
        {
            if (entry.View != view || entry.Node != node && MaskOf(entry.Node) != mask)
            {
                (view, mask) = (entry.View, MaskOf(entry.Node));
                trace.StartClips();
                Clip(mask, tracer, all[view]);
                trace.EndClips();
            }
            node = entry.Node;

            trace.StartItem();
            entry.First = trace.Shapes.Count;
            Draw(entry, tracer, all[view]);
            trace.EndShape();
            entry.End = trace.Shapes.Count;
            if (trace.Shown.Texture is not null)
                entry.Shown = trace.Shown;
        }
    }

    /// <param name="rects">Only items that touch these are drawn; everything if there are none.</param>
    public void Draw(Painter painter, ReadOnlySpan<SKRectI> rects, DirtyRegionClip? clip = null)
    {
        var (view, mask) = (-1, default(DrawNode));
        Span<PixelBox> boxes = stackalloc PixelBox[rects.Length];
        for (var i = 0; i < rects.Length; i++)
            boxes[i] = PixelBox.Of(rects[i]).Grow(1);
        foreach (ref readonly var entry in CollectionsMarshal.AsSpan(entries))
        {
            if (!rects.IsEmpty && !Intersects(entry, boxes))
                continue;

            var seen = views[entry.View];
            var clipped = MaskOf(entry.Node);
            if (entry.View != view || clipped != mask)
            {
                if (view >= 0)
                    painter.Restore();
                painter.Save();
                if (clip is not null)
                {
                    clip.Start();
                    Clip(clipped, painter, seen, clip);
                    painter.Restore();
                    painter.Save();
                    clip.Apply();
                }
                Clip(clipped, painter, seen);
                (view, mask) = (entry.View, clipped);
            }
            painter.Save();
            Draw(entry, painter, seen);
            painter.Restore();
        }
        if (view >= 0)
            painter.Restore();
    }

    private static void Draw(in Entry entry, Painter painter, in View view)
    {
        var saves = painter.SaveCount;
        switch (entry.Item)
        {
            case Drawable drawable:
                Draw(drawable, entry.Opacity, painter, view);
                break;
            case Action<Painter> draw:
                draw(painter);
                break;
            default:
                painter.Clear(view.Background);
                break;
        }
        while (painter.SaveCount > saves)
            painter.Restore();
        (painter.Opacity, painter.Blend) = (1, Blend.Normal);
    }

    private static void Draw(Drawable drawable, float opacity, Painter painter, in View view)
    {
        if (!drawable.IsRunning)
            return;
        var toTarget = ToTarget(drawable, view);
        if (!IsInSight(drawable, toTarget, view.Area))
            return;

        painter.Transform(toTarget);
        painter.Opacity = opacity;
        try
        {
            drawable.Draw(painter);
        }
        catch (Exception e)
        {
            Log.Exception(e, $"Drawing {drawable}");
            drawable.Enabled = false;
        }
    }

    private void Compare()
    {
        var now = CollectionsMarshal.AsSpan(entries);
        var before = CollectionsMarshal.AsSpan(formerEntries);
        var same = 0;
        for (; same < now.Length && same < before.Length && ReferenceEquals(now[same].Item, before[same].Item)
            && ReferenceEquals(now[same].Camera, before[same].Camera); same++)
        {
            Compare(before[same], now[same]);
        }
        if (same == now.Length && same == before.Length)
            return;

        // Something was added, removed or moved to another place in the order.
        formerIndices.Clear();
        for (var i = same; i < before.Length; i++)
        {
            if (!formerIndices.TryAdd(before[i].Key, i))
                DirtyRegion.Add(BoundsOf(before[i], formerShapes));
        }
        var last = -1;
        for (var i = same; i < now.Length; i++)
        {
            if (!formerIndices.Remove(now[i].Key, out var place))
            {
                DirtyRegion.Add(BoundsOf(now[i], shapes));
                continue;
            }
            if (place < last)
                DirtyRegion.Add(BoundsOf(now[i], shapes));
            last = Math.Max(last, place);
            Compare(before[place], now[i]);
        }
        foreach (var place in formerIndices.Values)
            DirtyRegion.Add(BoundsOf(before[place], formerShapes));
        formerIndices.Clear();
    }

    /// <summary>Compares the single shapes of an item, so that only the mouth of a speaking figure is painted again.</summary>
    private void Compare(in Entry before, in Entry now)
    {
        var old = CollectionsMarshal.AsSpan(formerShapes)[before.First..before.End];
        var given = CollectionsMarshal.AsSpan(shapes)[now.First..now.End];
        if (old.SequenceEqual(given))
        {
            if (before.Shown.Version != now.Shown.Version)
                AddShown(before, now);
            return;
        }

        // Shapes that were added or removed in the middle move the later ones in the list. So the equal ones at both ends are left out first.
        var first = old.CommonPrefixLength(given);
        var last = 1;
        while (last <= Math.Min(old.Length, given.Length) - first && old[^last] == given[^last])
            last++;
        old = old[first..^(last - 1)];
        given = given[first..^(last - 1)];
        var isPaired = old.Length == given.Length;
        for (var i = 0; i < old.Length; i++)
        {
            if (!isPaired || old[i] != given[i])
                DirtyRegion.Add(old[i].Bounds.ToPixels());
        }
        for (var i = 0; i < given.Length; i++)
        {
            if (!isPaired || old[i] != given[i])
                DirtyRegion.Add(given[i].Bounds.ToPixels());
        }
        if (before.Shown.Version != now.Shown.Version)
            DirtyRegion.Add(BoundsOf(now, shapes));
    }

    private void AddShown(in Entry before, in Entry now)
    {
        if (before.Shown.Version + 1 != now.Shown.Version)
        {
            DirtyRegion.Add(BoundsOf(now, shapes));
            return;
        }
        var covered = BoundsOf(now, shapes);
        foreach (var part in now.Shown.Texture!.LatestChanges)
            DirtyRegion.Add(SKRectI.Intersect(now.Shown.ToTarget(part), covered));
    }

    private static SKRectI BoundsOf(in Entry entry, List<TracedShape> shapes)
    {
        var all = PixelBox.Nothing;
        foreach (ref readonly var shape in CollectionsMarshal.AsSpan(shapes)[entry.First..entry.End])
            all = all.Union(shape.Bounds);
        return all.ToPixels();
    }

    private bool Intersects(in Entry entry, ReadOnlySpan<PixelBox> rects)
    {
        foreach (ref readonly var shape in CollectionsMarshal.AsSpan(shapes)[entry.First..entry.End])
        {
            foreach (var part in rects)
            {
                if (!shape.Bounds.Intersect(part).IsEmpty)
                    return true;
            }
        }
        return false;
    }

    private static DrawNode? MaskOf(DrawNode? node)
    {
        while (node is not null && node.Mask is not { IsRunning: true })
            node = node.MaskParent;
        return node;
    }

    private static void Clip(DrawNode? node, Painter painter, in View view, DirtyRegionClip? clip = null)
    {
        if (view.Camera is not null)
        {
            painter.ClipRect(view.Area);
            clip?.KeepBounds();
        }
        for (var at = node; at is not null; at = MaskOf(at.MaskParent))
        {
            painter.ClipRect(at.Mask!.ClipRect, at.Mask.Corners, at.Mask.Transform.LocalToWorld * view.ToTarget);
            clip?.KeepBounds();
        }
    }

    private static Matrix4x4 ToTarget(Drawable drawable, in View view) =>
        view.Camera is null ? drawable.Transform.LocalToWorld : drawable.Transform.LocalToWorld * view.ToTarget;

    /// <summary>Whether a drawable may be in sight. Its bounds are only calculated if its origin isn't in sight.</summary>
    private static bool IsInSight(Drawable drawable, in Matrix4x4 toTarget, Rect area)
    {
        if (area.Contains(new(toTarget.M41, toTarget.M42)) || toTarget.M14 != 0 || toTarget.M24 != 0 || toTarget.M34 != 0)
            return true;
        var by = new Matrix3x2(toTarget.M11, toTarget.M12, toTarget.M21, toTarget.M22, toTarget.M41, toTarget.M42);
        return !PixelBox.Of(drawable.Bounds, by).Intersect(new(area.Min, area.Max)).IsEmpty;
    }

    private readonly record struct View(Camera? Camera, Matrix4x4 ToTarget, Rect Area, Color Background = default);

    /// <param name="item">A drawable, an action that draws, or, for a background colour, the camera that it belongs to.</param>
    private struct Entry(object item, Camera? camera, int view)
    {
        public readonly object Item = item;
        public readonly Camera? Camera = camera;
        public readonly int View = view;
        public DrawNode? Node;
        public float Opacity;

        /// <summary>The index of its first shape.</summary>
        public int First;
        public int End;
        public ShownTexture Shown;

        public readonly (object, Camera?) Key => (Item, Camera);
    }
}
