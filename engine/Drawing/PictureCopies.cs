using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Draws pictures where there is no graphics card. Each is turned, scaled and tinted into a copy, which is drawn on the screen pixel by pixel:
/// this takes a fifth of the graphics library's time, and looks the same if only a part is painted. Copies that are painted again and again are kept.
/// </summary>
internal sealed unsafe partial class PictureCopies
{
    private const int MostBytes = 24 << 20;

    /// <summary>Places are rounded to this fraction of a pixel, and scales to the one below. Finer differences can't be seen.</summary>
    private const float Places = 8;
    private const float Sizes = 1 << 14;

    /// <summary>The most pixels that are turned at once: few enough for the processor's cache.</summary>
    private const int MostAtOnce = 1 << 18;

    /// <summary>Copies that weren't used for this long are dropped.</summary>
    private const int MillisecondsUnseen = 4000;

    /// <summary>A copy is kept when it was painted this many times. Pictures that move also rest for a few frames, but aren't worth keeping.</summary>
    private const int TimesToKeep = 8;

    private static readonly SKSamplingOptions plain = new(SKFilterMode.Nearest);

    private readonly Dictionary<Shown, Copy> kept = [];
    private readonly (Shown Shown, int Times)[] latest = new (Shown, int)[512];
    private readonly SKPixmap source = new();
    private readonly SKPixmap view = new();
    private readonly uint[] scratch = GC.AllocateUninitializedArray<uint>(MostAtOnce, pinned: true);
    private long bytes;
    private long uses;
    private long usesBefore;
    private long forgetsAt;

    ~PictureCopies()
    {
        foreach (var copy in kept.Values)
            copy.Free();
    }

    /// <param name="part">In pixels of the texture's picture, y downwards.</param>
    /// <param name="toPixels">Converts from there to pixels of the screen.</param>
    /// <param name="light">Added to the tinted picture like light.</param>
    /// <param name="wanted">The only places that are painted; empty for all.</param>
    /// <returns>False if only the graphics library can draw this.</returns>
    public bool TryDraw(SKCanvas canvas, Texture texture, SKRect part, in Matrix3x2 toPixels, Color tint, Color light, SKPaint paint, ReadOnlySpan<SKRectI> wanted)
    {
        var scale = MathF.Sqrt(MathF.Abs(toPixels.GetDeterminant()));
        if (!(scale > 1e-4f))
            return true;
        if (texture.Image is not { IsTextureBacked: false } full || full.ColorType != SKImageInfo.PlatformColorType)
            return false;
        var image = texture.ImageFor(scale);
        image.PeekPixels(source);

        var corner = Vector2.Transform(new(part.Left, part.Top), toPixels);
        var place = new SKPointI((int)MathF.Floor(corner.X), (int)MathF.Floor(corner.Y));
        var (across, down) = ((float)full.Width / image.Width, (float)full.Height / image.Height);
        var shown = new Shown(image.UniqueId, new(part.Left / across, part.Top / down, part.Right / across, part.Bottom / down), new(
            Round(toPixels.M11 * across, Sizes), Round(toPixels.M12 * across, Sizes), Round(toPixels.M21 * down, Sizes), Round(toPixels.M22 * down, Sizes),
            Round(corner.X - place.X, Places), Round(corner.Y - place.Y, Places)), tint.WithAlpha(1), light.WithAlpha(1));
        if (MathF.Abs(shown.Turn.GetDeterminant()) < 1e-8f)
            return true;
        var whole = PixelBox.Of(new(0, 0, shown.Part.Width, shown.Part.Height), shown.Turn).ToPixels();
        if (!canvas.GetDeviceClipBounds(out var box))
            return true;
        box.Offset(-place.X, -place.Y);
        if (!box.IntersectsWith(whole))
            return true;
        box.Intersect(whole);

        var space = canvas.TotalMatrix;
        canvas.ResetMatrix();
        if (shown.IsUnchanged)
        {
            canvas.DrawImage(image, shown.Part, SKRect.Create(place.X, place.Y, shown.Part.Width, shown.Part.Height), plain, paint);
        }
        else if (Find(shown, whole) is var copy and not 0)
        {
            Lay(canvas, copy, place.X + whole.Left, place.Y + whole.Top, paint);
        }
        else
        {
            DrawOnce(canvas, shown, Narrow(box, place, wanted), place, paint);
        }
        canvas.SetMatrix(space);
        return true;
    }

    private static float Round(float value, float steps) => MathF.Round(value * steps) / steps;

    private static SKRectI Narrow(SKRectI box, SKPointI place, ReadOnlySpan<SKRectI> wanted)
    {
        if (wanted.IsEmpty)
            return box;
        var all = SKRectI.Empty;
        foreach (var part in wanted)
        {
            var seen = SKRectI.Intersect(box, new(part.Left - place.X, part.Top - place.Y, part.Right - place.X, part.Bottom - place.Y));
            // The intersection of boxes that only touch is a line without pixels.
            if (seen is { Width: > 0, Height: > 0 })
                all = all.IsEmpty ? seen : SKRectI.Union(all, seen);
        }
        return all;
    }

    /// <summary>Returns the kept copy of a picture that is painted again and again, or 0.</summary>
    private nint Find(in Shown shown, SKRectI whole)
    {
        ref var copy = ref CollectionsMarshal.GetValueRefOrNullRef(kept, shown);
        if (!Unsafe.IsNullRef(ref copy))
        {
            copy.Used = ++uses;
            return copy.Image;
        }
        var size = (long)whole.Width * whole.Height * sizeof(uint);
        ref var former = ref latest[shown.GetHashCode() & latest.Length - 1];
        former = former.Shown == shown ? (shown, former.Times + 1) : (shown, 1);
        if (former.Times < TimesToKeep || size > MostBytes / 3)
            return 0;

        if (Environment.TickCount64 > forgetsAt)
            ForgetUnused();
        while (bytes + size > MostBytes)
            ForgetOldest();
        bytes += size;
        var pixels = (uint*)NativeMemory.Alloc((nuint)size);
        var image = Make(shown, whole, pixels);
        kept.Add(shown, new(image, pixels, size) { Used = ++uses });
        return image;
    }

    /// <summary>Drops copies that weren't painted since the last call.</summary>
    public void ForgetUnused()
    {
        foreach (var (shown, copy) in kept)
        {
            if (copy.Used <= usesBefore)
                Forget(shown);
        }
        (usesBefore, forgetsAt) = (uses, Environment.TickCount64 + MillisecondsUnseen);
    }

    private void ForgetOldest()
    {
        var (oldest, used) = (default(Shown), long.MaxValue);
        foreach (var (shown, copy) in kept)
        {
            if (copy.Used < used)
                (oldest, used) = (shown, copy.Used);
        }
        Forget(oldest);
    }

    private void Forget(in Shown shown)
    {
        kept.Remove(shown, out var copy);
        bytes -= copy.Size;
        copy.Free();
    }

    private void DrawOnce(SKCanvas canvas, in Shown shown, SKRectI box, SKPointI place, SKPaint paint)
    {
        if (box.IsEmpty)
            return;
        var rows = MostAtOnce / box.Width;
        for (var top = box.Top; top < box.Bottom; top += rows)
        {
            var once = Make(shown, new(box.Left, top, box.Right, Math.Min(top + rows, box.Bottom)), (uint*)Unsafe.AsPointer(ref scratch[0]));
            Lay(canvas, once, box.Left + place.X, top + place.Y, paint);
            ReleaseImage(once);
        }
    }

    /// <summary>Writes the copy to the given pixels, and returns a native image of them. The library's C# objects would leave one per picture to the garbage collector.</summary>
    private nint Make(in Shown shown, SKRectI box, uint* pixels)
    {
        new PictureReader(source, shown.Part, shown.Turn).Read(box, pixels, box.Width);
        if (shown.IsTinted)
            Tint(pixels, box.Width * box.Height, shown.Tint, shown.Light);
        view.Reset(new(box.Width, box.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul), (nint)pixels, box.Width * sizeof(uint));
        return MakeImage(view.Handle, 0, 0);
    }

    /// <summary>Multiplies with the tint, then adds the light in a way that makes no colour brighter than white.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Tint(uint* pixels, int count, Color tint, Color light)
    {
        var half = Vector128.Create((ushort)128);
        var kept = ToParts(new(tint.R * (1 - light.R), tint.G * (1 - light.G), tint.B * (1 - light.B)), 256);
        var added = Vector128.Min(ToParts(light, 0), Vector128.Create((ushort)256) - kept);
        var alphas = Vector128.Create(3, 3, 3, 3, 7, 7, 7, 7).AsUInt16();
        for (var i = 0; i < count - 1; i += 2)
            *(ulong*)(pixels + i) = Mix(*(ulong*)(pixels + i));
        if (count % 2 == 1)
            pixels[count - 1] = (uint)Mix(pixels[count - 1]);

        ulong Mix(ulong two)
        {
            var parts = Vector128.WidenLower(Vector128.CreateScalar(two).AsByte());
            var mixed = (parts * kept + Vector128.Shuffle(parts, alphas) * added + half) >>> 8;
            return Vector128.Narrow(mixed, mixed).AsUInt64().ToScalar();
        }
    }

    /// <summary>Returns a colour in 256ths for two pixels at once, with the channels in the order of the screen's pixels.</summary>
    private static Vector128<ushort> ToParts(Color color, ushort alpha)
    {
        Span<ushort> parts = stackalloc ushort[8];
        for (var i = 0; i < parts.Length; i += 4)
        {
            parts[i + SKImageInfo.PlatformColorRedShift / 8] = (ushort)(color.R * 256 + 0.5f);
            parts[i + SKImageInfo.PlatformColorGreenShift / 8] = (ushort)(color.G * 256 + 0.5f);
            parts[i + SKImageInfo.PlatformColorBlueShift / 8] = (ushort)(color.B * 256 + 0.5f);
            parts[i + SKImageInfo.PlatformColorAlphaShift / 8] = alpha;
        }
        return Vector128.Create<ushort>(parts);
    }

    private static void Lay(SKCanvas canvas, nint image, float x, float y, SKPaint paint)
    {
        fixed (SKSamplingOptions* sampling = &plain)
            DrawImage(canvas.Handle, image, x, y, sampling, paint.Handle);
    }

    [LibraryImport("libSkiaSharp", EntryPoint = "sk_image_new_raster")]
    [UnmanagedCallConv(CallConvs = [typeof(CallConvCdecl)])]
    private static partial nint MakeImage(nint pixels, nint whenReleased, nint context);

    [LibraryImport("libSkiaSharp", EntryPoint = "sk_canvas_draw_image")]
    [UnmanagedCallConv(CallConvs = [typeof(CallConvCdecl)])]
    private static partial void DrawImage(nint canvas, nint image, float x, float y, SKSamplingOptions* sampling, nint paint);

    [LibraryImport("libSkiaSharp", EntryPoint = "sk_image_unref")]
    [UnmanagedCallConv(CallConvs = [typeof(CallConvCdecl)])]
    private static partial void ReleaseImage(nint image);

    /// <param name="Turn">Turns and scales the part, and moves its corner into the first pixel.</param>
    private readonly record struct Shown(uint Image, SKRect Part, Matrix3x2 Turn, VertexColor Tint, VertexColor Light)
    {
        public bool IsTinted => Tint != VertexColor.White || Light.Argb << 8 != 0;

        /// <summary>Whether the picture's pixels are drawn as they are.</summary>
        public bool IsUnchanged => Turn.IsIdentity && !IsTinted && Part == SKRect.Create(MathF.Floor(Part.Left), MathF.Floor(Part.Top), MathF.Floor(Part.Width), MathF.Floor(Part.Height));
    }

    private struct Copy(nint image, uint* pixels, long size)
    {
        public readonly nint Image = image;
        public readonly long Size = size;
        public long Used;

        public readonly void Free()
        {
            ReleaseImage(Image);
            NativeMemory.Free(pixels);
        }
    }
}
