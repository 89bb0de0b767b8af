/*
 * Draws textures, tiled sprites, triangle meshes and materials on the canvas that Begin has set.
 * Pictures go through SetImagePaint and the shared picture paint; meshes and materials use the
 * shared triangles paint, whose shader is set just before drawing and taken off again by
 * ReleaseShader. On a canvas in memory, DrawTexture first tries the cache's scaled images, and
 * DrawPictures draws single pictures instead of triangles. Blend and Opacity are read while
 * drawing, so they must be set before the call.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>Textures, meshes and materials.</summary>
internal sealed unsafe partial class CanvasPainter
{
    public override void DrawTexture(Texture texture, Rect part, Rect rect, Color? tint = null, Mirror mirror = Mirror.None, Color? screen = null)
    {
        if (texture.Image is not { } image || rect.Width <= 0 || rect.Height <= 0)
            return;
        // The texture's size may differ from the image's pixels, and its y grows upwards while the
        // image's grows downwards. With a texture 100 high and an image of 200 pixels, a part from
        // y 10 to 30 becomes the rows 140 to 180.
        float across = image.Width / texture.Width, up = image.Height / texture.Height;
        var source = new SKRect(part.X * across, (texture.Height - part.YMax) * up, part.XMax * across, (texture.Height - part.Y) * up);
        var flip = Flip(rect, mirror);
        if (isInMemory && TryCopy(texture, source, rect.Size, flip, tint ?? Color.White, screen ?? Color.Black))
            return;

        // Reports how many target pixels one image pixel covers, such as 0.5 for a picture at half
        // size. It is worked out before the inset, which would distort the ratio.
        texture.NoteScale(MathF.Sqrt(MathF.Abs(FromSkia(Canvas.TotalMatrix).GetDeterminant())) * rect.Width / source.Width);
        source = InsetByHalfTexel(source, image);
        // A part 300 pixels wide that fills 200 pixels counts as shrunk, since 200 is less than
        // 210. It then uses the texture's own sampling instead of Bilinear.
        var isShrunk = rect.Width * PixelsPerUnit < source.Width * 0.7f;
        SetImagePaint(tint ?? Color.White);
        // Replaces the filter that SetImagePaint has just chosen, so it must come second, and it
        // has to carry the tint as well. With black, the plain tint filter stays.
        if (screen is { } light && light is not { R: 0, G: 0, B: 0 })
            picture.ColorFilter = cache.Light(tint ?? Color.White, light);
        Canvas.Save();
        Canvas.Concat(in flip);
        Canvas.DrawImage(image, source, new(0, 0, rect.Width, rect.Height), isShrunk ? texture.Sampling : Bilinear, picture);
        Canvas.Restore();
    }

    private bool TryCopy(Texture texture, SKRect part, Vector2 size, in SKMatrix flip, Color tint, Color light)
    {
        // A sloped perspective can't be written as a 3x2 matrix, so the caller then draws in the
        // general way.
        var space = Canvas.TotalMatrix;
        if (space.Persp0 != 0 || space.Persp1 != 0)
            return false;
        // The steps apply from left to right: move the part's corner to zero, stretch it to the
        // wanted size, flip it into the rect, then go to the target's pixels.
        var toPixels = Matrix3x2.CreateTranslation(-part.Left, -part.Top) * Matrix3x2.CreateScale(size / new Vector2(part.Width, part.Height))
            * FromSkia(flip) * FromSkia(space);
        // The paint carries just the opacity here; the tint and the light are handed to TryDraw
        // separately and would otherwise count twice.
        SetImagePaint(new(1, 1, 1, tint.A));
        return cache.ScaledImages.TryDraw(Canvas, texture, part, toPixels, tint, light, picture, CollectionsMarshal.AsSpan(DirtyRects));
    }

    public override void DrawTiled(Sprite sprite, Rect rect, Color? tint = null, float scale = 1)
    {
        var size = sprite.Size * scale;
        // A size of zero would also keep the loops below from ever advancing.
        if (!sprite.Texture.IsValid || size.X <= 0 || size.Y <= 0)
            return;
        Save();
        ClipRect(rect);
        // Tiles start at the lower left corner, and the clip cuts those that stick out. A rect 100
        // wide with tiles of 30 gets four columns, the last one cut to 10.
        for (var y = rect.Y; y < rect.YMax; y += size.Y)
        {
            for (var x = rect.X; x < rect.XMax; x += size.X)
                DrawSprite(sprite, new(x, y, size.X, size.Y), tint);
        }
        Restore();
    }

    public override void DrawMesh(MeshSpans mesh, Texture? texture = null, Color? tint = null)
    {
        var shader = texture?.UnitShader();
        if (texture is not null && shader is null)
            return;

        var color = tint ?? Color.White;
        triangles.Shader = shader;
        // Without a texture and vertex colours, there is nothing to filter: the tint itself
        // becomes the paint's colour below. Otherwise the paint stays white and gives just the
        // opacity, while the filter tints.
        triangles.ColorFilter = IsWhite(color) || shader is null && mesh.Colors.IsEmpty ? null : cache.Tint(color);
        triangles.ColorF = ToSkia(shader is null && mesh.Colors.IsEmpty ? color with { A = color.A * Opacity } : new(1, 1, 1, color.A * Opacity));
        DrawTriangles(mesh, shader is not null);
    }

    public override void DrawPictures(Mesh mesh, Texture texture)
    {
        if (!isInMemory)
        {
            DrawMesh(mesh, texture);
            return;
        }

        // Without a graphics card, triangles take ten times as long as pictures.
        var all = mesh.Spans;
        for (var i = 0; i < all.Positions.Length; i += 4)
        {
            // Four vertices in a row form one picture: a corner, the one above it, the opposite
            // one and the one across. The mesh's indices aren't read, and the first vertex's
            // colour tints the whole picture.
            var corner = all.Positions[i];
            var (up, across) = (all.Positions[i + 1] - corner, all.Positions[i + 3] - corner);
            Save();
            // Maps the unit square to the picture. With the corner at (10, 20), up (0, 30) and
            // across (30, 0), the point (1, 1) lands at (40, 50).
            Transform(new Matrix3x2(across.X, across.Y, up.X, up.Y, corner.X, corner.Y));
            DrawTexture(texture, Rect.FromMinMax(all.TextureCoordinates[i] * texture.Size, all.TextureCoordinates[i + 2] * texture.Size),
                new Rect(0, 0, 1, 1), all.Colors[i]);
            Restore();
        }
    }

    public override void DrawMaterial(Material material, Rect rect, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null)
    {
        if (texture is { IsValid: false } || rect.Width <= 0 || rect.Height <= 0)
            return;
        SetMaterial(material, texture, tint ?? Color.White, overrides, rect.Size);
        // DrawTriangles does this for meshes, but a material in a rect doesn't pass through it.
        triangles.BlendMode = ToSkia(Blend);
        Canvas.Save();
        // Drawing a unit square makes the shader's coordinates run from 0 to 1 whatever the rect's
        // size, which SetMaterial receives separately.
        var unit = SKMatrix.CreateScaleTranslation(rect.Width, rect.Height, rect.X, rect.Y);
        Canvas.Concat(in unit);
        Canvas.DrawRect(0, 0, 1, 1, triangles);
        Canvas.Restore();
        ReleaseShader();
    }

    public override void DrawMesh(MeshSpans mesh, Material material, Texture? texture = null, Color? tint = null, PropertyBlock? overrides = null)
    {
        if (texture is { IsValid: false })
            return;
        SetMaterial(material, texture, tint ?? Color.White, overrides, texture?.Size ?? Vector2.One);
        DrawTriangles(mesh, true);
    }

    /// <summary>Returns the transform from a space whose y grows downwards from the rect's upper left corner, as pictures are stored.</summary>
    private static SKMatrix Flip(Rect rect, Mirror mirror)
    {
        var isTurned = (mirror & Mirror.Horizontal) != 0;
        var isUpsideDown = (mirror & Mirror.Vertical) != 0;
        // Unmirrored, (0, 0) goes to the rect's upper left corner and y is negated. Mirroring
        // starts from the opposite edge and reverses that axis's sign.
        return SKMatrix.CreateScaleTranslation(isTurned ? -1 : 1, isUpsideDown ? 1 : -1, isTurned ? rect.XMax : rect.X, isUpsideDown ? rect.Y : rect.YMax);
    }

    /// <summary>
    /// Shrinks a part by half a pixel where it has neighbours in the texture. Smoothing reads that far beyond the part's edges, so the neighbours would show.
    /// </summary>
    private static SKRect InsetByHalfTexel(SKRect part, SKImage image)
    {
        // The 0.49 keeps narrow parts from vanishing: one pixel shrinks to 0.02 instead of to
        // nothing.
        var across = MathF.Min(0.5f, part.Width * 0.49f);
        var down = MathF.Min(0.5f, part.Height * 0.49f);
        return new(
            part.Left > 0 ? part.Left + across : part.Left, part.Top > 0 ? part.Top + down : part.Top,
            part.Right < image.Width ? part.Right - across : part.Right, part.Bottom < image.Height ? part.Bottom - down : part.Bottom);
    }

    private void SetImagePaint(Color tint)
    {
        // In a clip with smooth edges, the graphics library draws faint pictures in another way and rounds them differently.
        // With a tint, it always uses that way.
        var needsTint = isInMemory && HasSmoothClip && tint.A * Opacity < 1;
        picture.ColorFilter = IsWhite(tint) && !needsTint ? null : cache.Tint(tint);
        // The tint's red, green and blue are left to the filter; the paint holds the opacity, so
        // 0.5 in a layer of state at 0.5 gives 0.25.
        picture.ColorF = new(1, 1, 1, tint.A * Opacity);
        picture.BlendMode = ToSkia(Blend);
    }

    private void SetMaterial(Material material, Texture? texture, Color tint, PropertyBlock? overrides, Vector2 size)
    {
        var effect = material.Effect;
        var shader = effect.Shader(material, overrides, texture, tint, size, out var isTransient);
        triangles.Shader = shader;
        // Remembers a shader made for this one drawing, so that ReleaseShader disposes it; others
        // are merely detached.
        transientShader = isTransient ? shader : null;
        // An effect that applies the tint itself got it with the shader, so neither its colour nor
        // its opacity may be applied again here.
        triangles.ColorFilter = effect.HasTint || IsWhite(tint) ? null : cache.Tint(tint);
        triangles.ColorF = new(1, 1, 1, (effect.HasTint ? 1 : tint.A) * Opacity);
    }

    /// <summary>Calls the native library directly, because its C# method needs arrays of the exact length and leaves an object behind for each mesh.</summary>
    private void DrawTriangles(MeshSpans mesh, bool isShaded)
    {
        var count = mesh.Positions.Length;
        if (count == 0)
        {
            // The callers have already set a shader, which must go even if nothing is drawn.
            ReleaseShader();
            return;
        }
        // The native library reads as many entries as there are positions, so shorter spans would
        // make it read beyond their end. Colours may be missing altogether.
        if (isShaded && mesh.TextureCoordinates.Length != count || mesh.Colors.Length != count && !mesh.Colors.IsEmpty)
            throw new ArgumentException(
                $"A mesh has {count} positions, {mesh.TextureCoordinates.Length} texture coordinates and {mesh.Colors.Length} colours; give one for each position.");

        triangles.BlendMode = ToSkia(Blend);
        // An empty span gives a null pointer here, which tells the library that the mesh has no
        // such values.
        fixed (Vector2* positions = mesh.Positions, places = mesh.TextureCoordinates)
        fixed (VertexColor* colors = mesh.Colors)
        fixed (ushort* indices = mesh.Triangles)
        {
            var vertices = MakeVertices(SKVertexMode.Triangles, count, positions, isShaded ? places : null, colors, mesh.Triangles.Length, indices);
            if (vertices == 0)
                throw new ArgumentException($"A mesh of {count} vertices and {mesh.Triangles.Length} indices can't be drawn.");
            // Modulate multiplies the vertex colours with the shader's.
            DrawVertices(Canvas.Handle, vertices, SKBlendMode.Modulate, triangles.Handle);
            // Gives back the reference that MakeVertices returned; no garbage collector does so
            // for a bare handle.
            ReleaseVertices(vertices);
        }
        ReleaseShader();
    }

    /// <summary>
    /// Removes the shader from the paint. If the paint kept the picture of a render texture, the next drawing on that texture would copy it first.
    /// </summary>
    private void ReleaseShader()
    {
        triangles.Shader = null;
        // Disposed after the paint has let go of it, and set to null so that another call does
        // nothing.
        transientShader?.Dispose();
        transientShader = null;
    }

    [LibraryImport("libSkiaSharp", EntryPoint = "sk_vertices_make_copy")]
    [UnmanagedCallConv(CallConvs = [typeof(CallConvCdecl)])]
    private static partial nint MakeVertices(
        SKVertexMode mode, int count, Vector2* positions, Vector2* places, VertexColor* colors, int indexCount, ushort* indices);

    [LibraryImport("libSkiaSharp", EntryPoint = "sk_canvas_draw_vertices")]
    [UnmanagedCallConv(CallConvs = [typeof(CallConvCdecl)])]
    private static partial void DrawVertices(nint canvas, nint vertices, SKBlendMode mode, nint paint);

    [LibraryImport("libSkiaSharp", EntryPoint = "sk_vertices_unref")]
    [UnmanagedCallConv(CallConvs = [typeof(CallConvCdecl)])]
    private static partial void ReleaseVertices(nint vertices);
}
