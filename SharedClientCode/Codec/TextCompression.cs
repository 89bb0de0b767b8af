using System.IO.Compression;
using System.Text;

namespace Duskmere;

public static class TextCompression
{
    private const int LeastPacked = 128;
    private const int UsualShare = 3;

    public static byte[] CompressText(string text) => CompressText(Encoding.UTF8.GetBytes(text));

    /// <summary>Of UTF-8.</summary>
    public static byte[] CompressText(ReadOnlySpan<byte> text)
    {
        using var packed = new MemoryStream(LeastPacked + text.Length / UsualShare);
        using (var gzip = new GZipStream(packed, CompressionLevel.Fastest))
        {
            gzip.Write(text);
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
