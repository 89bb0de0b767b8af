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

    /// <summary>What follows is seen by this camera, or lies on the screen if there is none.</summary>
    /// <param name="area">The part of the target that it draws to.</param>
    public void AddView(Camera? camera, in Matrix4x4 toTarget, Rect area) => views.Add(new(camera, toTarget, area));

    public void AddGround(Color color) => pieces.Add(new((object?)views[^1].Camera ?? this, views[^1].Camera, views.Count - 1) { Ground = color });

    /// <summary>Something that draws on the target by itself. Give the same action every time.</summary>
    public void Add(Action<Painter> draw) => pieces.Add(new(draw, views[^1].Camera, views.Count - 1));

    public void Add(DrawBatch batch, long reading)
    {
        var view = views[^1];
        foreach (var (drawable, node) in batch.Items)
        {
            if (drawable.IsDestroyed || node is not null && (!node.IsVisible(reading) || node.Alpha(reading) <= 0))
                continue;
            if (IsInSight(drawable.Bounds, drawable.Transform.LocalToWorld * view.ToTarget, view.Area))
                pieces.Add(new(drawable, view.Camera, views.Count - 1) { Node = node, Opacity = drawable is Graphic && node is not null ? node.Alpha(reading) : 1 });
        }
    }

    /// <summary>Compares what is listed with what was listed the last time.</summary>
    /// <param name="target">All pixels of the target.</param>
    /// <param name="isNew">The target doesn't hold the last picture any more.</param>
    public void FindChanges(SKRectI target, float pixelsPerUnit, bool isNew)
    {
        (shapes, formerShapes) = (formerShapes, shapes);
        follower.Begin(trace, target, pixelsPerUnit, shapes);
        try
        {
            Draw(follower, []);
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
        var parts = CollectionsMarshal.AsSpan(Changes.Parts);
        if (parts.IsEmpty)
            return;
        if (parts is [var only] && only == Changes.Target)
        {
            Paint(painter, surface, pixelsPerUnit, hasCard, [], null);
            return;
        }
        if (surface.Context is null)
        {
            clip.Begin(surface, parts);
            try
            {
                Paint(painter, surface, pixelsPerUnit, hasCard, parts, clip);
            }
            finally
            {
                clip.End();
            }
            return;
        }
        for (var i = 0; i < parts.Length; i++)
        {
            surface.Canvas.Save();
            surface.Canvas.ClipRect(parts[i]);
            Paint(painter, surface, pixelsPerUnit, hasCard, parts.Slice(i, 1), null);
            surface.Canvas.Restore();
        }
    }

    private void Paint(Painter painter, SKSurface surface, float pixelsPerUnit, bool hasCard, ReadOnlySpan<SKRectI> parts, PartClip? clip)
    {
        painter.Begin(surface.Canvas, Changes.Target, pixelsPerUnit, hasCard);
        painter.Wanted = clip is null ? null : Changes.Parts;
        try
        {
            painter.Save();
            clip?.Apply(Changes.Target);
            painter.Clear(Color.Clear);
            painter.Restore();
            Draw(painter, parts, clip);
        }
        finally
        {
            painter.End();
        }
    }

    /// <param name="parts">Only what touches these is drawn; everything if there are none.</param>
    public void Draw(Painter painter, ReadOnlySpan<SKRectI> parts, PartClip? clip = null)
    {
        var (view, mask) = (-1, default(DrawNode));
        var all = CollectionsMarshal.AsSpan(pieces);
        for (var i = 0; i < all.Length; i++)
        {
            ref var piece = ref all[i];
            if (!parts.IsEmpty && !Touches(piece.Covered, parts))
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
                    Clip(clipped, painter, seen);
                    var bounds = painter.Canvas.DeviceClipBounds;
                    painter.Restore();
                    painter.Save();
                    clip.Apply(bounds);
                }
                Clip(clipped, painter, seen);
                (view, mask) = (piece.View, clipped);
            }

            if (painter.Trace is not { } followed)
            {
                Draw(piece, painter, seen.ToTarget);
                continue;
            }
            followed.StartThing();
            piece.First = followed.Shapes.Count;
            Draw(piece, painter, seen.ToTarget);
            followed.EndShape();
            (piece.End, piece.Covered, piece.Shown) = (followed.Shapes.Count, followed.Touched, followed.Shown);
        }
        if (view >= 0)
            painter.Restore();
    }

    private static void Draw(in Piece piece, Painter painter, in Matrix4x4 toTarget)
    {
        var saves = painter.Saves;
        painter.Save();
        switch (piece.Item)
        {
            case Drawable drawable:
                painter.Transform(drawable.Transform.LocalToWorld * toTarget);
                painter.Opacity = piece.Opacity;
                Draw(drawable, painter);
                break;
            case Action<Painter> draw:
                draw(painter);
                break;
            default:
                painter.Clear(piece.Ground);
                break;
        }
        while (painter.Saves > saves)
            painter.Restore();
        painter.Blend = Blend.Normal;
    }

    private static void Draw(Drawable drawable, Painter painter)
    {
        if (!drawable.IsRunning)
            return;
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
                Changes.Add(before[i].Covered);
        }
        var last = -1;
        for (var i = same; i < now.Length; i++)
        {
            if (!places.Remove(now[i].Key, out var place))
            {
                Changes.Add(now[i].Covered);
                continue;
            }
            if (place < last)
                Changes.Add(now[i].Covered);
            last = Math.Max(last, place);
            Compare(before[place], now[i]);
        }
        foreach (var place in places.Values)
            Changes.Add(before[place].Covered);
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
                Changes.Add(old[i].Covered);
        }
        for (var i = 0; i < given.Length; i++)
        {
            if (!isPaired || old[i] != given[i])
                Changes.Add(given[i].Covered);
        }
        if (before.Shown.Version != now.Shown.Version)
            Changes.Add(now.Covered);
    }

    private void AddShown(in Piece before, in Piece now)
    {
        if (before.Shown.Version + 1 != now.Shown.Version)
        {
            Changes.Add(now.Covered);
            return;
        }
        foreach (var part in now.Shown.Texture!.Latest)
            Changes.Add(SKRectI.Intersect(now.Shown.Find(part), now.Covered));
    }

    private static bool Touches(SKRectI covered, ReadOnlySpan<SKRectI> parts)
    {
        foreach (var part in parts)
        {
            if (part.IntersectsWith(covered))
                return true;
        }
        return false;
    }

    private static DrawNode? MaskOf(DrawNode? node)
    {
        while (node is not null && node.Mask is not { IsRunning: true })
            node = node.MaskParent;
        return node;
    }

    private static void Clip(DrawNode? node, Painter painter, in View view)
    {
        if (view.Camera is not null)
            painter.ClipRect(view.Area);
        for (var at = node; at is not null; at = MaskOf(at.MaskParent))
            painter.ClipRect(at.Mask!.ClipRect, at.Mask.Corners, at.Mask.Transform.LocalToWorld * view.ToTarget);
    }

    private static bool IsInSight(Rect bounds, in Matrix4x4 matrix, Rect area)
    {
        if (matrix.M14 != 0 || matrix.M24 != 0 || matrix.M34 != 0)
            return true;
        var (minX, minY, maxX, maxY) = (float.MaxValue, float.MaxValue, float.MinValue, float.MinValue);
        for (var corner = 0; corner < 4; corner++)
        {
            var x = (corner & 1) == 0 ? bounds.X : bounds.XMax;
            var y = (corner & 2) == 0 ? bounds.Y : bounds.YMax;
            var tx = x * matrix.M11 + y * matrix.M21 + matrix.M41;
            var ty = x * matrix.M12 + y * matrix.M22 + matrix.M42;
            (minX, minY, maxX, maxY) = (Math.Min(minX, tx), Math.Min(minY, ty), Math.Max(maxX, tx), Math.Max(maxY, ty));
        }
        return minX < area.XMax && maxX > area.X && minY < area.YMax && maxY > area.Y;
    }

    private readonly record struct View(Camera? Camera, Matrix4x4 ToTarget, Rect Area);

    /// <param name="item">A drawable, an action, or whose ground it is.</param>
    private struct Piece(object item, Camera? camera, int view)
    {
        public readonly object Item = item;
        public readonly Camera? Camera = camera;
        public readonly int View = view;
        public DrawNode? Node;
        public float Opacity;
        public Color Ground;

        /// <summary>Of its shapes.</summary>
        public int First;
        public int End;
        public SKRectI Covered;
        public ShownTexture Shown;

        public readonly (object, Camera?) Key => (Item, Camera);
    }
}
