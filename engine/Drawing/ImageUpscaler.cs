using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Enlarges a picture in memory into another one, with bilinear filtering. The colour of a pixel depends only on its place,
/// so parts that are enlarged one by one fit together without a seam.
/// </summary>
internal sealed unsafe class ImageUpscaler
{
    private const int PixelsAtOnce = 4;
    private static readonly Vector128<ushort> half = Vector128.Create((ushort)128);

    private readonly Pixels from;
    private readonly Pixels to;
    private readonly Taps[] columns;
    private readonly Taps[] rows;

    /// <summary>Two rows of the picture, stretched to the width of the larger one.</summary>
    private uint[] upper;
    private uint[] lower;

    /// <param name="from">At least two pixels wide and high.</param>
    /// <param name="to">At least as large as the other one, and at least four pixels wide.</param>
    public ImageUpscaler(SKPixmap from, SKPixmap to)
    {
        (this.from, this.to) = (new(from), new(to));
        columns = FindTaps(from.Width, to.Width);
        rows = FindTaps(from.Height, to.Height);
        (upper, lower) = (new uint[to.Width], new uint[to.Width]);
    }

    /// <summary>Enlarges a part, and returns the pixels of the larger picture that were changed.</summary>
    public SKRectI Upscale(SKRectI part)
    {
        var (left, right) = FindSpan(part.Left, part.Right, from.Width, to.Width);
        var (top, bottom) = FindSpan(part.Top, part.Bottom, from.Height, to.Height);

        (left, right) = (Math.Max(0, Math.Min(left, right - PixelsAtOnce)), Math.Max(right, PixelsAtOnce));
        var first = -2;
        for (var y = top; y < bottom; y++)
        {
            var row = rows[y];
            if (row.First != first)
            {
                if (row.First == first + 1)
                    (upper, lower) = (lower, upper);
                else
                    StretchRow(row.First, upper, left, right);
                StretchRow(row.First + 1, lower, left, right);
                first = row.First;
            }
            BlendRows(row.Weights, to.Row(y), left, right);
        }
        return new(left, top, right, bottom);
    }

    /// <summary>Finds the two pixels of the smaller picture between which each pixel of the larger one is.</summary>
    private static Taps[] FindTaps(int from, int to)
    {
        var taps = new Taps[to];
        for (var i = 0; i < to; i++)
        {
            var place = Math.Clamp((i + 0.5) * from / to - 0.5, 0, from - 1);
            var first = Math.Min((int)place, from - 2);
            var next = (ulong)Math.Round((place - first) * 256);
            taps[i] = new(first, Vector128.Create((256 - next) * 0x0001_0001_0001_0001, next * 0x0001_0001_0001_0001).AsUInt16());
        }
        return taps;
    }

    /// <summary>Returns the pixels of the larger picture that a part affects. These include pixels beside it, which are mixed with its edge.</summary>
    private static (int From, int To) FindSpan(int start, int end, int from, int to) =>
        ((int)Math.Max(0, (start - 1L) * to / from), (int)Math.Min(to, ((end + 1L) * to + from - 1) / from));

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void StretchRow(int y, uint[] row, int left, int right)
    {
        var pixels = from.Row(y);
        for (var x = left; x < right; x++)
        {
            ref readonly var column = ref columns[x];
            var parts = Vector128.WidenLower(Vector128.CreateScalarUnsafe(*(ulong*)(pixels + column.First)).AsByte()) * column.Weights;
            var sum = (parts + Vector128.Shuffle(parts.AsUInt64(), Vector128.Create(1ul, 0)).AsUInt16() + half) >>> 8;
            row[x] = Vector128.Narrow(sum, sum).AsUInt32().ToScalar();
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void BlendRows(Vector128<ushort> weights, uint* row, int left, int right)
    {
        var (above, below) = (Vector128.Create(weights[0]), Vector128.Create(weights[7]));
        fixed (uint* a = upper, b = lower)
        {
            for (var i = left; i < right; i += PixelsAtOnce)
            {
                // The last pixels may be mixed twice.
                var x = Math.Min(i, right - PixelsAtOnce);
                var (high, low) = (Vector128.Load((byte*)(a + x)), Vector128.Load((byte*)(b + x)));
                var first = (Vector128.WidenLower(high) * above + Vector128.WidenLower(low) * below + half) >>> 8;
                var second = (Vector128.WidenUpper(high) * above + Vector128.WidenUpper(low) * below + half) >>> 8;
                Vector128.Narrow(first, second).Store((byte*)(row + x));
            }
        }
    }

    /// <param name="Weights">Those of both pixels in 256ths, repeated for each colour channel.</param>
    private readonly record struct Taps(int First, Vector128<ushort> Weights);

    private readonly struct Pixels(SKPixmap pixels)
    {
        private readonly byte* start = (byte*)pixels.GetPixels();
        private readonly int stride = pixels.RowBytes;

        public readonly int Width = pixels.Width;
        public readonly int Height = pixels.Height;

        public uint* Row(int y) => (uint*)(start + (long)y * stride);
    }
}
