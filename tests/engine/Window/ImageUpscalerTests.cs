using Nightlore.Engine;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests.Window;

public sealed unsafe class ImageUpscalerTests
{
    /// <summary>Even gradients stay even when a picture is stretched, and stretching it in parts gives the same as all at once.</summary>
    [Fact]
    public void A_larger_picture_is_even_and_has_no_seams()
    {
        var random = new Random(5);
        for (var round = 0; round < 100; round++)
        {
            var (width, height) = (random.Next(2, 50), random.Next(2, 50));
            var from = new SKBitmap(Info(width, height));
            var all = new SKBitmap(Info(Math.Max(4, width + random.Next(60)), height + random.Next(60)));
            var parts = new SKBitmap(all.Info);
            var upscaler = new ImageUpscaler(from.PeekPixels(), all.PeekPixels());
            Fill(SKRectI.Create(width, height), 4);
            Assert.Equal(SKRectI.Create(all.Width, all.Height), upscaler.Upscale(SKRectI.Create(width, height)));
            for (var i = 0; i < all.Width * all.Height; i++)
            {
                var (x, y) = (Place(i % all.Width, width, all.Width), Place(i / all.Width, height, all.Height));
                var color = ((uint*)all.GetPixels())[i];
                Assert.True(Math.Abs((color & 255) - x * 4) <= 1 && Math.Abs((color >> 8 & 255) - y * 4) <= 1,
                    $"{color:X8} at {i} of {all.Width} x {all.Height} from {width} x {height}");
            }

            var piecemeal = new ImageUpscaler(from.PeekPixels(), parts.PeekPixels());
            piecemeal.Upscale(SKRectI.Create(width, height));
            for (var change = 0; change < 5; change++)
            {
                var (left, top) = (random.Next(width), random.Next(height));
                var part = new SKRectI(left, top, random.Next(left, width) + 1, random.Next(top, height) + 1);
                Fill(part, random.Next(5));
                piecemeal.Upscale(part);
            }
            upscaler.Upscale(SKRectI.Create(width, height));
            Assert.True(all.GetPixelSpan().SequenceEqual(parts.GetPixelSpan()));

            void Fill(SKRectI part, int step)
            {
                for (var y = part.Top; y < part.Bottom; y++)
                {
                    for (var x = part.Left; x < part.Right; x++)
                        ((uint*)from.GetPixels())[y * width + x] = (uint)(x * step | y * step << 8);
                }
            }
        }
    }

    private static double Place(int at, int from, int to) => Math.Clamp((at + 0.5) * from / to - 0.5, 0, from - 1);

    private static SKImageInfo Info(int width, int height) => new(width, height, SKColorType.Bgra8888, SKAlphaType.Premul);
}
