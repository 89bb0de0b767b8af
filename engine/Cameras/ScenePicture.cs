using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// What one target shows: every thing in drawing order, with its looks and the pixels that it covers.
/// It finds what changed since it was painted last, so that only those parts are painted anew.
/// </summary>
internal sealed class ScenePicture
{
    private readonly PaintTrace trace = new();
    private readonly Painter follower = new();
    private readonly PartClip clip = new();
    private readonly Dictionary<(object, Camera?), int> places = [];
    private readonly List<View> views = [];
    private List<Piece> pieces = [];
    private List<Piece> former = [];
    private List<TracedShape> shapes = [];
    private List<TracedShape> formerShapes = [];

    /// <summary>An error may end a frame before all is listed: then there is nothing to compare the next one with.</summary>
    private bool isComplete;
    private bool wasComplete;

    /// <summary>Units of the target at its left edge.</summary>
    public float Left { get; set; }

    /// <summary>What is to be painted anew.</summary>
    public ChangedParts Changes { get; } = new();

    /// <summary>Starts to list what the target shows now.</summary>
    public void Start()
    {
        (pieces, former) = (former, pieces);
        (wasComplete, isComplete) = (isComplete, false);
        pieces.Clear();
        views.Clear();
    }

    /// <summary>Lets go of everything that was listed.</summary>
    public void Clear()
    {
        Start();
        Start();
    }

    /// <summary>Starts the things seen by this camera, or those on the screen itself if there is none.</summary>
    /// <param name="area">The part of the target that it draws to.</param>
    public void AddView(Camera? camera, in Matrix4x4 toTarget, Rect area) => views.Add(new(camera, toTarget, area));

    public void AddGround(Color color)
    {
        views[^1] = views[^1] with { Ground = color };
        pieces.Add(new((object?)views[^1].Camera ?? this, views[^1].Camera, views.Count - 1));
    }

    /// <summary>Something that draws on the target by itself. Give the same action every time.</summary>
    public void Add(Action<Painter> draw) => pieces.Add(new(draw, views[^1].Camera, views.Count - 1));

    /// <param name="tops">Only these and what belongs to them; everything if there are none.</param>
    public void Add(DrawBatch batch, long reading, List<AboveRing>? tops = null)
    {
        // Neighbours mostly lie below the same node.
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

    /// <summary>Compares what is listed with what was listed the last time.</summary>
    /// <param name="target">All pixels of the target.</param>
    /// <param name="isNew">The target doesn't hold the last picture any more.</param>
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
    public void PaintChanges(Painter painter, SKSurface surface, float pixelsPerUnit, bool hasCard)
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

            // It swallows the part that it grew from, and now it may touch others.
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

    /// <summary>OpenGL paints soft and turned edges in another way where it paints only a part of them. So each part holds what has such edges whole.</summary>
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

    private void Paint(Painter painter, SKSurface surface, float pixelsPerUnit, bool hasCard, ReadOnlySpan<SKRectI> parts, PartClip? clip)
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

    /// <summary>Drawing a resting picture waits until it is read. So all that are shown now are read in parallel first.</summary>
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

    /// <summary>Tells the trace of every thing, in the order in which all are painted.</summary>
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

    /// <param name="parts">Only what touches these is drawn; everything if there are none.</param>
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

        // Something came, went or has another place in the order.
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

    /// <summary>Of a figure that speaks, only the mouth is painted anew.</summary>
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

        // What comes and goes in between moves the others to another place in the list.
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

    /// <summary>True at once if the origin is in sight: the bounds are only calculated otherwise.</summary>
    private static bool IsInSight(Drawable drawable, in Matrix4x4 toTarget, Rect area)
    {
        if (area.Contains(new(toTarget.M41, toTarget.M42)) || toTarget.M14 != 0 || toTarget.M24 != 0 || toTarget.M34 != 0)
            return true;
        var by = new Matrix3x2(toTarget.M11, toTarget.M12, toTarget.M21, toTarget.M22, toTarget.M41, toTarget.M42);
        return !PixelBox.Of(drawable.Bounds, by).Intersect(new(area.Min, area.Max)).IsEmpty;
    }

    private readonly record struct View(Camera? Camera, Matrix4x4 ToTarget, Rect Area, Color Ground = default);

    /// <param name="item">A drawable, an action, or whose ground it is.</param>
    private struct Piece(object item, Camera? camera, int view)
    {
        public readonly object Item = item;
        public readonly Camera? Camera = camera;
        public readonly int View = view;
        public DrawNode? Node;
        public float Opacity;

        /// <summary>Of its shapes.</summary>
        public int First;
        public int End;
        public ShownTexture Shown;

        public readonly (object, Camera?) Key => (Item, Camera);
    }
}
