using SkiaSharp;

namespace Nightlore.Engine;

/// <summary>A typeface that fonts can be made from, out of a font file or installed on this machine.</summary>
public sealed class FontFile
{
    internal FontFile(SKTypeface typeface) => Typeface = typeface;

    public IReadOnlyList<string> FontNames => [Typeface.FamilyName];

    internal SKTypeface Typeface { get; }

    /// <exception cref="FormatException">The bytes are no font.</exception>
    public static FontFile Read(ReadOnlySpan<byte> bytes)
    {
        using var data = SKData.CreateCopy(bytes);
        return new(SKTypeface.FromData(data) ?? throw new FormatException("This is no font that can be read; use TTF, OTF or TTC."));
    }
}
