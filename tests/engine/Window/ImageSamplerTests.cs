using System.Numerics;
using Nightlore.Engine;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests.Window;

public sealed unsafe class ImageSamplerTests
{
    private const int Width = 37;
    private const int Height = 23;

    /// <summary>For any turn and scale, each pixel equals a simple computation from its four neighbours, and nothing outside the part is drawn.</summary>
    [Fact]
    public void Any_part_in_any_turn_is_read_as_it_is()
    {
        var random = new Random(7);
        var pixels = stackalloc uint[Width * Height];
        for (var i = 0; i < Width * Height; i++)
            pixels[i] = (uint)(i % Width * 6 | i / Width * 10 << 8 | 0xFF000000);
        using var picture = new SKPixmap(new(Width, Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul), (nint)pixels, Width * 4);
        for (var round = 0; round < 300; round++)
        {
            var (left, top) = (random.Next(Width - 1), random.Next(Height - 1));
            var part = random.Next(3) == 0
                ? new SKRect(0, 0, Width, Height)
                : new SKRect(left, top, random.Next(left + 1, Width + 1), random.Next(top + 1, Height + 1));
            if (random.Next(4) == 0)
                part.Inflate(random.NextSingle() * 3, random.NextSingle() * 3);
            float Size() => MathF.Pow(10, random.NextSingle() * 2.5f - 1.3f) * (random.Next(2) == 0 ? 1 : -1);
            var turn = Matrix3x2.CreateScale(Size(), Size()) * Matrix3x2.CreateRotation(random.Next(3) == 0 ? 0 : random.NextSingle() * 7)
                * Matrix3x2.CreateTranslation(random.NextSingle(), random.NextSingle());
            if (random.Next(5) == 0)
                turn = Matrix3x2.CreateSkew(random.NextSingle() * 2, random.NextSingle()) * turn;

            var box = SKRectI.Create(random.Next(-60, 40), random.Next(-60, 40), random.Next(1, 90), random.Next(1, 90));
            var read = new uint[box.Width * box.Height + 1];
            fixed (uint* to = read)
                new ImageSampler(picture, part, turn).Sample(box, to, box.Width);
            Assert.Equal(0u, read[^1]);

            Matrix3x2.Invert(turn, out var back);
            for (var i = 0; i < read.Length - 1; i++)
            {
                var seen = Look(pixels, part, Vector2.Transform(new(box.Left + i % box.Width + 0.5f, box.Top + i / box.Width + 0.5f), back), back);
                var difference = Vector4.Abs(seen - new Vector4(read[i] & 255, read[i] >> 8 & 255, read[i] >> 16 & 255, read[i] >> 24));
                Assert.True(difference.X < 4 && difference.Y < 4 && difference.W < 4,
                    $"round {round}, pixel {i} of {box}: {read[i]:X8} instead of {seen} from {part} by {turn}");
            }
        }
    }

    private static Vector4 Look(uint* pixels, SKRect part, Vector2 place, Matrix3x2 back)
    {
        place += new Vector2(part.Left, part.Top);
        var x = Axis(place.X, Math.Max(0, part.Left), Math.Min(Width, part.Right), new Vector2(back.M11, back.M21).Length());
        var y = Axis(place.Y, Math.Max(0, part.Top), Math.Min(Height, part.Bottom), new Vector2(back.M12, back.M22).Length());
        Vector4 At(int x, int y) =>
            new(pixels[y * Width + x] & 255, pixels[y * Width + x] >> 8 & 255, pixels[y * Width + x] >> 16 & 255, pixels[y * Width + x] >> 24);
        var upper = Vector4.Lerp(At(x.First, y.First), At(x.Next, y.First), x.Way);
        return Vector4.Lerp(upper, Vector4.Lerp(At(x.First, y.Next), At(x.Next, y.Next), x.Way), y.Way) * x.Covered * y.Covered;
    }

    private static (int First, int Next, float Way, float Covered) Axis(float at, float from, float to, float pixel)
    {
        var covered = Math.Clamp((at - from) / pixel + 0.5f, 0, 1) + Math.Clamp((to - at) / pixel + 0.5f, 0, 1) - 1;
        var last = (int)MathF.Ceiling(to) - 1;
        at = Math.Clamp(at - 0.5f, MathF.Floor(from), last);
        return ((int)at, Math.Min((int)at + 1, last), at - (int)at, Math.Max(0, covered));
    }
}
