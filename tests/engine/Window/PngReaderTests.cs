/*
 * Checks PngReader against SkiaSharp's own decoder: noise is written as a PNG with one filter,
 * decoded by the library, then read again in two parts, and finally cut short to see the reader
 * fail.
 */
using Nightlore.Engine;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests.Window;

public sealed class PngReaderTests
{
    [Theory]
    [InlineData(SKPngEncoderFilterFlags.None)]
    [InlineData(SKPngEncoderFilterFlags.Sub)]
    [InlineData(SKPngEncoderFilterFlags.Up)]
    [InlineData(SKPngEncoderFilterFlags.Avg)]
    [InlineData(SKPngEncoderFilterFlags.Paeth)]
    public unsafe void Rows_are_those_that_the_library_reads(SKPngEncoderFilterFlags filter)
    {
        var file = Path.GetTempFileName();
        try
        {
            var info = new SKImageInfo(301, 203, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
            var pixels = new byte[info.BytesSize];
            new Random(4).NextBytes(pixels);
            fixed (byte* start = pixels)
            {
                // The noise counts as unpremultiplied here, and GetPixels below writes the
                // premultiplied rows back over it, so pixels holds the expected picture from then
                // on.
                using var noise = new SKPixmap(info.WithAlphaType(SKAlphaType.Unpremul), (nint)start);
                using var encoded = noise.Encode(new SKPngEncoderOptions(filter, 1))!;
                File.WriteAllBytes(file, encoded.ToArray());
                using var codec = SKCodec.Create(file);
                Assert.Equal(SKCodecResult.Success, codec.GetPixels(info, (nint)start));
            }

            var read = new byte[info.BytesSize];
            fixed (byte* to = read)
            {
                using var rows = PngReader.Open(file)!;
                rows.Read((uint*)to, 100);
                // The reader goes on from row 100, so the second call asks for the other 103.
                rows.Read((uint*)to + 100 * info.Width, info.Height - 100);
            }
            Assert.Equal(pixels, read);

            // Noise hardly shrinks, so 50,000 bytes of some 244,000 end amid the rows: Open still
            // succeeds and Read throws.
            File.WriteAllBytes(file, File.ReadAllBytes(file)[..50_000]);
            using var cut = PngReader.Open(file)!;
            Assert.Throws<FormatException>(() => { fixed (byte* to = read) cut.Read((uint*)to, info.Height); });
        }
        finally
        {
            File.Delete(file);
        }
    }
}
