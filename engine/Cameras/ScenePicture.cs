using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// What one target shows, the screen or a texture: all things in drawing order, with their looks and the pixels that they cover.
/// Finds what changed since the last painting, so that only those parts are painted again.
/// </summary>
internal sealed class ScenePicture
{
    private readonly PaintTrace trace = new();
    private readonly TracePainter follower = new();
    private readonly PartClip clip = new();
    private readonly Dictionary<(object, Camera?), int> places = [];
    private readonly List<View> views = [];
    private List<Piece> pieces = [];
    private List<Piece> former = [];
    private List<TracedShape> shapes = [];
    private List<TracedShape> formerShapes = [];

    /// <summary>False if an error ended the frame before everything was listed: then the next frame can't be compared with this one.</summary>
    private bool isComplete;
    private bool wasComplete;

    /// <summary>The x coordinate of the target's left edge, in units.</summary>
    public float Left { get; set; }

    /// <summary>The parts of the target that are to be painted again.</summary>
    public ChangedParts Changes { get; } = new();

    /// <summary>Starts to list what the target shows now.</summary>
    public void Start()
    {
        (pieces, former) = (former, pieces);
        (wasComplete, isComplete) = (isComplete, false);
        pieces.Clear();
        views.Clear();
    }

    /// <summary>Removes everything that was listed for this frame and the one before.</summary>
    public void Clear()
    {
        Start();
        Start();
    }

    /// <summary>Starts the list of things that this camera sees, or without a camera, of those that are drawn directly on the screen.</summary>
    /// <param name="area">The part of the target that the camera draws to.</param>
    public void AddView(Camera? camera, in Matrix4x4 toTarget, Rect area) => views.Add(new(camera, toTarget, area));

    public void AddGround(Color color)
    {
        views[^1] = views[^1] with { Ground = color };
        pieces.Add(new((object?)views[^1].Camera ?? this, views[^1].Camera, views.Count - 1));
    }

    /// <summary>Adds an action that draws on the target. Pass the same delegate in every frame, or it counts as a new thing.</summary>
    public void Add(Action<Painter> draw) => pieces.Add(new(draw, views[^1].Camera, views.Count - 1));

    /// <param name="tops">Only these and the objects below them are added; everything if null.</param>
    public void Add(DrawBatch batch, long reading, List<AboveRing>? tops = null)
    {
        // Neighbours mostly belong to the same node, so its opacity is only read when the node changes.
        var (last, alpha) = (default(DrawNode), 1f);
        foreach (var (drawable, node) in batch.Items)
        {
            if (tops?.Exists(x => drawable.Transform.IsChildOf(x.Transform)) == false)
                continue;
            if (node != last)
                (last, alpha) = (node, node is null ? 1 : node.IsVisible(reading) ? node.Alpha(reading) : 0);
            if (alpha > 0)
                pieces.Add(new(drawable, views[^1].Camera, views.Count - 1) { Node = node, Opacity = alpha == 1 || drawable is Graphic ? alpha : 1 });
        }
    }

    /// <summary>Finds the parts of the target that look different from what was listed the last time.</summary>
    /// <param name="target">All pixels of the target.</param>
    /// <param name="isNew">Whether the target no longer contains the last picture.</param>
    public void FindChanges(SKRectI target, float pixelsPerUnit, bool isNew)
    {
        WakePictures();
        (shapes, formerShapes) = (formerShapes, shapes);
        follower.Begin(trace, target, pixelsPerUnit, shapes, Left);
        try
        {
            Follow();
        }
        finally
        {
            follower.End();
        }

        Changes.Clear(target);
        if (isNew || !wasComplete)
            Changes.Add(target);
        else
            Compare();
        former.Clear();
        isComplete = true;
    }

    /// <summary>Paints on the surface what <see cref="FindChanges"/> found.</summary>
    public void PaintChanges(CanvasPainter painter, SKSurface surface, float pixelsPerUnit, bool hasCard)
    {
        if (Changes.IsEmpty)
            return;
        if (surface.Context is null)
        {
            for (var parts = CollectionsMarshal.AsSpan(Changes.Parts); !parts.IsEmpty; parts = CollectionsMarshal.AsSpan(clip.LeftOut))
            {
                clip.Begin(surface, parts);
                try
                {
                    Paint(painter, surface, pixelsPerUnit, hasCard, CollectionsMarshal.AsSpan(clip.Parts), clip);
                }
                finally
                {
                    clip.End();
                }
            }
            return;
        }

        for (var i = 0; i < Changes.Parts.Count; i++)
        {
            var whole = WithFragile(Changes.Parts[i]);
            if (whole == Changes.Parts[i])
                continue;

            // Adding it removes the smaller part that it contains. As it may touch other shapes now, all parts are checked again.
            Changes.Add(whole);
            i = -1;
        }
        foreach (var part in Changes.Parts)
        {
            var saves = surface.Canvas.Save();
            try
            {
                surface.Canvas.ClipRect(part);
                Paint(painter, surface, pixelsPerUnit, hasCard, [part], null);
            }
            finally
            {
                surface.Canvas.RestoreToCount(saves);
            }
        }
    }

    /// <summary>Extends a part by all shapes with soft or turned edges that it touches, because OpenGL paints such edges differently when it paints only a part of them.</summary>
    private SKRectI WithFragile(SKRectI part)
    {
        var whole = part;
        foreach (ref readonly var shape in CollectionsMarshal.AsSpan(shapes))
        {
            if (shape.IsFragile && shape.Covered.ToPixels() is var box && box.IntersectsWith(part))
                whole = SKRectI.Union(whole, box);
        }
        return SKRectI.Intersect(whole, Changes.Target);
    }

    private void Paint(CanvasPainter painter, SKSurface surface, float pixelsPerUnit, bool hasCard, ReadOnlySpan<SKRectI> parts, PartClip? clip)
    {
        painter.Begin(surface.Canvas, Changes.Target, pixelsPerUnit, hasCard, Left);
        painter.Wanted = clip?.Parts;
        try
        {
            painter.Save();
            clip?.Start();
            clip?.Apply();
            painter.Clear(Color.Clear);
            painter.Restore();
            Draw(painter, parts, clip);
        }
        finally
        {
            painter.End();
        }
    }

    /// <summary>Starts to read all pictures that are shown now but not in memory, so that they are read in parallel. Drawing one would wait for it.</summary>
    private void WakePictures()
    {
        if (!Texture.AnyRests)
            return;
        foreach (ref readonly var piece in CollectionsMarshal.AsSpan(pieces))
        {
            if (piece.Item is Drawable { ShownTexture: { IsResting: true } picture } drawable && IsInSight(drawable, ToTarget(drawable, views[piece.View]), views[piece.View].Area))
                picture.Wake();
        }
    }

    /// <summary>Records every thing in the trace, in the order in which they are painted.</summary>
    private void Follow()
    {
        var (view, node, mask) = (-1, default(DrawNode), default(DrawNode));
        var all = CollectionsMarshal.AsSpan(views);
        foreach (ref var piece in CollectionsMarshal.AsSpan(pieces))
        {
            if (piece.View != view || piece.Node != node && MaskOf(piece.Node) != mask)
            {
                (view, mask) = (piece.View, MaskOf(piece.Node));
                trace.StartPlace();
                Clip(mask, follower, all[view]);
                trace.EndPlace();
            }
            node = piece.Node;

            trace.StartThing();
            piece.First = trace.Shapes.Count;
            Draw(piece, follower, all[view]);
            trace.EndShape();
            piece.End = trace.Shapes.Count;
            if (trace.Shown.Texture is not null)
                piece.Shown = trace.Shown;
        }
    }

    /// <param name="parts">Only things that touch these parts are drawn; everything if there are none.</param>
    public void Draw(Painter painter, ReadOnlySpan<SKRectI> parts, PartClip? clip = null)
    {
        var (view, mask) = (-1, default(DrawNode));
        Span<PixelBox> wanted = stackalloc PixelBox[parts.Length];
        for (var i = 0; i < parts.Length; i++)
            wanted[i] = PixelBox.Of(parts[i]).Grow(1);
        foreach (ref readonly var piece in CollectionsMarshal.AsSpan(pieces))
        {
            if (!parts.IsEmpty && !Touches(piece, wanted))
                continue;

            var seen = views[piece.View];
            var clipped = MaskOf(piece.Node);
            if (piece.View != view || clipped != mask)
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
                (view, mask) = (piece.View, clipped);
            }
            painter.Save();
            Draw(piece, painter, seen);
            painter.Restore();
        }
        if (view >= 0)
            painter.Restore();
    }

    private static void Draw(in Piece piece, Painter painter, in View view)
    {
        var saves = painter.Saves;
        switch (piece.Item)
        {
            case Drawable drawable:
                Draw(drawable, piece.Opacity, painter, view);
                break;
            case Action<Painter> draw:
                draw(painter);
                break;
            default:
                painter.Clear(view.Ground);
                break;
        }
        while (painter.Saves > saves)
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
        var now = CollectionsMarshal.AsSpan(pieces);
        var before = CollectionsMarshal.AsSpan(former);
        var same = 0;
        for (; same < now.Length && same < before.Length && ReferenceEquals(now[same].Item, before[same].Item) && ReferenceEquals(now[same].Camera, before[same].Camera); same++)
            Compare(before[same], now[same]);
        if (same == now.Length && same == before.Length)
            return;

        // Something was added, removed or moved to another place in the order.
        places.Clear();
        for (var i = same; i < before.Length; i++)
        {
            if (!places.TryAdd(before[i].Key, i))
                Changes.Add(CoveredBy(before[i], formerShapes));
        }
        var last = -1;
        for (var i = same; i < now.Length; i++)
        {
            if (!places.Remove(now[i].Key, out var place))
            {
                Changes.Add(CoveredBy(now[i], shapes));
                continue;
            }
            if (place < last)
                Changes.Add(CoveredBy(now[i], shapes));
            last = Math.Max(last, place);
            Compare(before[place], now[i]);
        }
        foreach (var place in places.Values)
            Changes.Add(CoveredBy(before[place], formerShapes));
        places.Clear();
    }

    /// <summary>Compares the single shapes of a thing, so that only the mouth of a speaking figure is painted again.</summary>
    private void Compare(in Piece before, in Piece now)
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
                Changes.Add(old[i].Covered.ToPixels());
        }
        for (var i = 0; i < given.Length; i++)
        {
            if (!isPaired || old[i] != given[i])
                Changes.Add(given[i].Covered.ToPixels());
        }
        if (before.Shown.Version != now.Shown.Version)
            Changes.Add(CoveredBy(now, shapes));
    }

    private void AddShown(in Piece before, in Piece now)
    {
        if (before.Shown.Version + 1 != now.Shown.Version)
        {
            Changes.Add(CoveredBy(now, shapes));
            return;
        }
        var covered = CoveredBy(now, shapes);
        foreach (var part in now.Shown.Texture!.Latest)
            Changes.Add(SKRectI.Intersect(now.Shown.Find(part), covered));
    }

    private static SKRectI CoveredBy(in Piece piece, List<TracedShape> shapes)
    {
        var all = PixelBox.Nothing;
        foreach (ref readonly var shape in CollectionsMarshal.AsSpan(shapes)[piece.First..piece.End])
            all = all.Union(shape.Covered);
        return all.ToPixels();
    }

    private bool Touches(in Piece piece, ReadOnlySpan<PixelBox> parts)
    {
        foreach (ref readonly var shape in CollectionsMarshal.AsSpan(shapes)[piece.First..piece.End])
        {
            foreach (var part in parts)
            {
                if (!shape.Covered.Intersect(part).IsEmpty)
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

    private static void Clip(DrawNode? node, Painter painter, in View view, PartClip? clip = null)
    {
        if (view.Camera is not null)
        {
            painter.ClipRect(view.Area);
            clip?.Keep();
        }
        for (var at = node; at is not null; at = MaskOf(at.MaskParent))
        {
            painter.ClipRect(at.Mask!.ClipRect, at.Mask.Corners, at.Mask.Transform.LocalToWorld * view.ToTarget);
            clip?.Keep();
        }
    }

    private static Matrix4x4 ToTarget(Drawable drawable, in View view) => view.Camera is null ? drawable.Transform.LocalToWorld : drawable.Transform.LocalToWorld * view.ToTarget;

    /// <summary>Whether a drawable may be in sight. Its bounds are only calculated if its origin isn't in sight.</summary>
    private static bool IsInSight(Drawable drawable, in Matrix4x4 toTarget, Rect area)
    {
        if (area.Contains(new(toTarget.M41, toTarget.M42)) || toTarget.M14 != 0 || toTarget.M24 != 0 || toTarget.M34 != 0)
            return true;
        var by = new Matrix3x2(toTarget.M11, toTarget.M12, toTarget.M21, toTarget.M22, toTarget.M41, toTarget.M42);
        return !PixelBox.Of(drawable.Bounds, by).Intersect(new(area.Min, area.Max)).IsEmpty;
    }

    private readonly record struct View(Camera? Camera, Matrix4x4 ToTarget, Rect Area, Color Ground = default);

    /// <param name="item">A drawable, an action that draws, or, for a background colour, the camera that it belongs to.</param>
    private struct Piece(object item, Camera? camera, int view)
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
