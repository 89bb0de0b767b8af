using System.IO.Compression;
using System.Text;

namespace Duskmere;

public static class TextCompression
{
    private const int MostSpare = 1 << 17;

    /// <summary>The packed text is copied out of it.</summary>
    [ThreadStatic]
    private static MemoryStream? spare;

    public static byte[] CompressText(string text) => CompressText(Encoding.UTF8.GetBytes(text));

    /// <summary>Of UTF-8.</summary>
    public static byte[] CompressText(ReadOnlySpan<byte> text)
    {
        var packed = spare ?? new();
        spare = null;
        packed.SetLength(0);
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest, leaveOpen: true))
        {
            gzip.Write(text);
        }

        if (packed.Capacity <= MostSpare)
        {
            spare = packed;
        }

        return packed.ToArray();
    }

    public static string UncompressBytes(byte[] bytes)
    {
        if (bytes.Length == 0)
        {
            throw new InvalidDataException("An empty body is not compressed text.");
        }

        using var gzip = new GZipStream(new MemoryStream(bytes), CompressionMode.Decompress);
        using var text = new MemoryStream(bytes.Length * 4);
        gzip.CopyTo(text);
        return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
    }
}
