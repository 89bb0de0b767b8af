using System.Numerics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Draws shapes, pictures and meshes. y grows upwards, angles turn counter-clockwise.
/// Shapes are drawn in the order of the calls, the later ones on top. A <see cref="CanvasPainter"/> paints them,
/// a <see cref="TracePainter"/> notes what would be painted.
/// </summary>
public abstract class Painter : IDisposable
{
    /// <summary>For pictures that are shown smaller than they are. Without a graphics card, mixing two smaller copies would take ten times as long.</summary>
    internal static readonly SKSamplingOptions Mipmapped = new(SKFilterMode.Linear, SKMipmapMode.Nearest);
    internal static readonly SKSamplingOptions Bilinear = new(SKFilterMode.Linear);

    private readonly Stack<(float Opacity, bool HasSmoothClip)> saved = new();

    private protected Painter() { }

    /// <summary>The real pixels per unit of the target, for drawings that must be sharp on it.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Multiplies the opacity of all that follows, up to the next <see cref="Restore"/>.</summary>
    public float Opacity { get; set; } = 1;

    /// <summary>How everything that follows is mixed with the picture below, until it is set again.</summary>
    public Blend Blend { get; set; }

    /// <summary>The number of <see cref="Restore"/> calls that are still due.</summary>
    internal int SaveCount => saved.Count;

    /// <summary>Whether the present clip has smooth edges.</summary>
    private protected bool HasSmoothClip { get; set; }

    /// <summary>Remembers transform, clip and opacity until the matching <see cref="Restore"/>.</summary>
    public void Save()
    {
        SaveTransformAndClip();
        PushState();
    }

    public void Restore()
    {
        if (!saved.TryPop(out var before))
            throw new InvalidOperationException("There is nothing to restore: every Restore needs a Save or a BeginLayer before it.");
        RestoreTransformAndClip();
        (Opacity, HasSmoothClip) = before;
    }

    public abstract void Translate(Vector2 by);

    public abstract void Scale(Vector2 by);

    public abstract void Rotate(float degrees);

    public abstract void Transform(in Matrix3x2 by);

    /// <summary>Uses only the flat part of the matrix: what it does to points whose z is 0, seen along z.</summary>
    public abstract void Transform(in Matrix4x4 by);

    /// <summary>
    /// Limits drawing to a rect. Unless it is turned, the clip has no smooth edges: these are slower, and fade shapes that have smooth edges there, too.
    /// </summary>
    public abstract void ClipRect(Rect rect);

    /// <summary>Limits drawing to a rect in another space. The matrix converts from there to the current space.</summary>
    public abstract void ClipRect(Rect rect, Corners corners, in Matrix4x4 matrix);

    public abstract void ClipRounded(Rect rect, Corners corners);

    public abstract void ClipPath(VectorPath path, bool outside = false);

    /// <summary>
    /// All that follows up to the matching <see cref="Restore"/> is drawn as one picture and then blended.
    /// Pass the bounds if you know them: a layer as large as the screen is the slowest drawing of all.
    /// </summary>
    public abstract void BeginLayer(float alpha = 1, Blend blend = Blend.Normal, Rect? bounds = null);

    /// <summary>Fills everything within the clip with a colour and replaces what was there.</summary>
    public abstract void Clear(Color color);

    public abstract void FillRect(Rect rect, Fill fill);

    public abstract void FillRounded(Rect rect, Corners corners, Fill fill);

    /// <summary>Draws a line of this width along the inside of the edge.</summary>
    public abstract void DrawBorder(Rect rect, Corners corners, float width, Fill fill);

    public abstract void FillOval(Rect rect, Fill fill);

    public abstract void FillPath(VectorPath path, Fill fill);

    /// <summary>Draws a line along the path, with round ends and joins.</summary>
    public abstract void StrokePath(VectorPath path, float width, Fill fill);

    public abstract void DrawLine(Vector2 from, Vector2 to, float width, Fill fill);

    /// <summary>Draws a soft copy of the shape, for shadows and glows. The blur is the width over which it fades, half of it outside.</summary>
    public abstract void DrawShadow(Rect rect, Corners corners, float blur, Color color);

    /// <param name="part">In pixels from the texture's lower left corner.</param>
    /// <param name="screen">Added to the tinted picture like light; black changes nothing.</param>
    public abstract void DrawTexture(Texture texture, Rect part, Rect rect, Color? tint = null, Mirror mirror = Mirror.None, Color? screen = null);

    /// <summary>Repeats a sprite from the lower left corner. The scale is the width of one of its pixels.</summary>
    public abstract void DrawTiled(Sprite sprite, Rect rect, Color? tint = null, float scale = 1);

    /// <summary>Vertex colours, texture and tint are multiplied.</summary>
    public abstract void DrawMesh(MeshSpans mesh, Texture? texture = null, Color? tint = null);

    /// <summary>Draws many small pictures, turned or not. Each has four vertices in one colour, clockwise from the lower left one.</summary>
    public abstract void DrawPictures(Mesh mesh, Texture texture);

    /// <summary>Fills a rect with a material's effect. The texture is its `_BaseMap`; own values take precedence over the material's.</summary>
    public abstract void DrawMaterial(Material material, Rect rect, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null);

    /// <summary>Fills a mesh with a material's effect, which receives the mesh's places in the texture.</summary>
    public abstract void DrawMesh(MeshSpans mesh, Material material, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null);

    public void DrawTexture(Texture texture, Rect rect, Color? tint = null, Mirror mirror = Mirror.None) =>
        DrawTexture(texture, texture.Bounds, rect, tint, mirror);

    public void DrawSprite(Sprite sprite, Rect rect, Color? tint = null) => DrawTexture(sprite.Texture, sprite.Part, rect, tint);

    /// <summary>Stretches the middle of a sprite and keeps its border. The scale is the width of one of the border's pixels.</summary>
    public void DrawSliced(Sprite sprite, Rect rect, Color? tint = null, float borderScale = 1, bool withCenter = true)
    {
        if (sprite.Stretch(rect.Size / borderScale, withCenter) is { } stretched)
            DrawTexture(stretched, rect, tint);
    }

    public void DrawMesh(Mesh mesh, Texture? texture = null, Color? tint = null) => DrawMesh(mesh.Spans, texture, tint);

    public void DrawMesh(Mesh mesh, Material material, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null) =>
        DrawMesh(mesh.Spans, material, texture, tint, overrides);

    public abstract void Dispose();

    private protected void Reset(float pixelsPerUnit)
    {
        PixelsPerUnit = pixelsPerUnit;
        Opacity = 1;
        saved.Clear();
        HasSmoothClip = false;
        Blend = Blend.Normal;
    }

    private protected void PushState() => saved.Push((Opacity, HasSmoothClip));

    private protected abstract void SaveTransformAndClip();

    private protected abstract void RestoreTransformAndClip();

    internal static SKRect ToSkia(Rect rect) => new(rect.X, rect.Y, rect.XMax, rect.YMax);

    internal static SKColorF ToSkia(Color color) => new(color.R, color.G, color.B, color.A);

    internal static SKMatrix ToSkia(in Matrix3x2 by) => new(by.M11, by.M21, by.M31, by.M12, by.M22, by.M32, 0, 0, 1);

    internal static SKBlendMode ToSkia(Blend blend) => blend switch
    {
        Blend.Add => SKBlendMode.Plus,
        Blend.Multiply => SKBlendMode.Multiply,
        Blend.Screen => SKBlendMode.Screen,
        Blend.Mask => SKBlendMode.DstIn,
        Blend.Erase => SKBlendMode.DstOut,
        Blend.Inside => SKBlendMode.SrcATop,
        Blend.Copy => SKBlendMode.Src,
        _ => SKBlendMode.SrcOver,
    };

    /// <summary>The graphics library counts corners from its own top, which is the bottom here.</summary>
    internal static void SetRounded(SKRoundRect rounded, Rect rect, Corners corners)
    {
        ReadOnlySpan<SKPoint> radii =
        [
            new(corners.BottomLeft, corners.BottomLeft), new(corners.BottomRight, corners.BottomRight),
            new(corners.TopRight, corners.TopRight), new(corners.TopLeft, corners.TopLeft),
        ];
        rounded.SetRectRadii(ToSkia(rect), radii);
    }

    /// <summary>Returns how far a blur reaches. Beyond three times its sigma, it can't be seen.</summary>
    internal static float BlurExtent(float blur) => 1.5f * MathF.Max(0, blur) + 1;
}
