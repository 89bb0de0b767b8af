using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>
/// Turns and scales a part of a picture in memory, with bilinear filtering. The colour of a pixel depends only on its place, not on how many pixels are read at
/// a time: so places are whole numbers, with 32 bits for the fraction.
/// </summary>
internal readonly unsafe struct ImageSampler
{
    private const double One = 1L << 32;
    private static readonly Vector128<ushort> half = Vector128.Create((ushort)128);

    private readonly uint* pixels;
    private readonly int stride;
    private readonly Axis across;
    private readonly Axis down;

    /// <param name="part">In pixels of the picture, y downwards.</param>
    /// <param name="transform">Turns and scales the part, and moves its upper left corner near (0, 0).</param>
    public ImageSampler(SKPixmap image, SKRect part, in Matrix3x2 transform)
    {
        pixels = (uint*)image.GetPixels();
        stride = image.RowBytes / sizeof(uint);
        var size = (double)transform.M11 * transform.M22 - (double)transform.M12 * transform.M21;
        across = new(transform.M22 / size, -transform.M21 / size, transform.Translation, part.Left, part.Right, image.Width);
        down = new(-transform.M12 / size, transform.M11 / size, transform.Translation, part.Top, part.Bottom, image.Height);
    }

    /// <param name="box">The pixels to read, in the space after the turn.</param>
    /// <param name="to">The memory for the box's upper left pixel.</param>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    public void Sample(SKRectI box, uint* to, int toStride)
    {
        for (var y = box.Top; y < box.Bottom; y++, to += toStride)
        {
            var (u, v) = (across.Start + y * across.PerRow, down.Start + y * down.PerRow);
            var seen = down.Narrow(v, across.Narrow(u, (box.Left, box.Right), across.Seen, 1), down.Seen, 1);
            var inner = down.Narrow(v, across.Narrow(u, seen, across.Inner, -1), down.Inner, -1);

            var row = to - box.Left;
            new Span<uint>(row + box.Left, seen.From - box.Left).Clear();
            SampleEdge(row, seen.From, inner.From, u, v);
            (u, v) = (u + inner.From * across.Step, v + inner.From * down.Step);
            for (var x = inner.From; x < inner.To; x++)
            {
                var at = pixels + (v >> 32) * stride + (u >> 32);
                var (top, bottom) = (*(ulong*)at, *(ulong*)(at + stride));
                row[x] = (top | bottom) == 0 ? 0 : Interpolate(top, bottom, (uint)u >> 24, (uint)v >> 24);
                (u, v) = (u + across.Step, v + down.Step);
            }
            SampleEdge(row, inner.To, seen.To, u - inner.To * across.Step, v - inner.To * down.Step);
            new Span<uint>(row + seen.To, box.Right - seen.To).Clear();
        }
    }

    /// <summary>Reads pixels at the edge of the part, where it fades out over one pixel. What is beside the part in the picture isn't shown.</summary>
    private void SampleEdge(uint* row, int from, int to, long u, long v)
    {
        for (var x = from; x < to; x++)
        {
            var (atU, atV) = (u + x * across.Step, v + x * down.Step);
            var coverage = (uint)(across.Coverage(atU) * down.Coverage(atV) * 256 + 0.5f);
            if (coverage == 0)
            {
                row[x] = 0;
                continue;
            }
            (atU, atV) = (across.Clamp(atU), down.Clamp(atV));
            var at = pixels + (atV >> 32) * stride + (atU >> 32);
            var next = atU >> 32 < across.Last ? 1 : 0;
            var below = atV >> 32 < down.Last ? stride : 0;
            var color = Interpolate(at[0] | (ulong)at[next] << 32, at[below] | (ulong)at[below + next] << 32, (uint)atU >> 24, (uint)atV >> 24);
            row[x] = coverage == 256 ? color : Interpolate(color, color, 0, 0, coverage);
        }
    }

    /// <summary>Returns the colour between four neighbouring pixels, with weights in 256ths.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static uint Interpolate(ulong top, ulong bottom, uint right, uint down, uint strength = 256)
    {
        var upper = Vector128.WidenLower(Vector128.CreateScalar(top).AsByte());
        var lower = Vector128.WidenLower(Vector128.CreateScalar(bottom).AsByte());
        var column = (upper * (ushort)(256 - down) + lower * (ushort)down + half) >>> 8;
        var parts = column * Vector128.Create((256ul - right) * 0x0001_0001_0001_0001, right * 0x0001_0001_0001_0001ul).AsUInt16();
        var sum = (parts + Vector128.Shuffle(parts.AsUInt64(), Vector128.Create(1ul, 0)).AsUInt16() + half) >>> 8;
        if (strength != 256)
            sum = (sum * (ushort)strength + half) >>> 8;
        return Vector128.Narrow(sum, sum).AsUInt32().ToScalar();
    }

    /// <summary>Converts the pixels that are read to places along one side of the picture.</summary>
    private readonly struct Axis
    {
        private readonly float from;
        private readonly float to;

        /// <summary>The width that one pixel covers in the picture.</summary>
        private readonly float reach;
        private readonly long first;

        public readonly long Start;
        public readonly long Step;
        public readonly long PerRow;
        public readonly int Last;

        /// <summary>The places where the part can be seen, and those where all four neighbours are within it.</summary>
        public readonly (double From, double To) Seen;
        public readonly (double From, double To) Inner;

        public Axis(double step, double perRow, Vector2 corner, float from, float to, int length)
        {
            (this.from, this.to) = (MathF.Max(0, from), MathF.Min(length, to));
            (Step, PerRow) = ((long)(step * One), (long)(perRow * One));

            // Places are measured from the middle of a pixel, in the picture and in the result.
            Start = (long)((from - 0.5 + (0.5 - corner.X) * step + (0.5 - corner.Y) * perRow) * One);
            reach = (float)Math.Sqrt(step * step + perRow * perRow);
            first = (long)MathF.Floor(this.from);
            Last = (int)MathF.Ceiling(this.to) - 1;
            var (near, far) = (this.from - 0.5 - reach / 2, this.to - 0.5 + reach / 2);
            Seen = (near, far);
            Inner = (Math.Max(first, near + reach), Math.Min(Last, far - reach));
        }

        /// <summary>
        /// Returns the pixels of a row whose places are within the limits, with some more at both ends, or some less if the last number is negative.
        /// </summary>
        public (int From, int To) Narrow(long start, (int From, int To) row, (double From, double To) limits, int more)
        {
            // No pixel is completely inside a part that is thinner than a pixel.
            if (limits.From >= limits.To)
                return (row.To, row.To);
            var (near, far) = (limits.From - start / One, limits.To - start / One);
            if (Step == 0)
                return near <= 0 && far > 0 ? row : (row.To, row.To);
            (near, far) = (near / (Step / One), far / (Step / One));
            if (near > far)
                (near, far) = (far, near);
            var from = (int)Math.Clamp(Math.Ceiling(near) - more, row.From, row.To);
            return (from, (int)Math.Clamp(Math.Floor(far) + more, from, row.To));
        }

        public float Coverage(long place)
        {
            var at = (float)(place / One) + 0.5f;
            return MathF.Max(0, Math.Clamp((at - from) / reach + 0.5f, 0, 1) + Math.Clamp((to - at) / reach + 0.5f, 0, 1) - 1);
        }

        public long Clamp(long place) => Math.Clamp(place, first << 32, (long)Last << 32);
    }
}
