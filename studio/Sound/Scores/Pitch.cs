using System.Globalization;

namespace Nightlore.Studio;

/// <summary>Reads tone names: <c>c4</c>, <c>f#5</c>, <c>bb3</c>.</summary>
public static class Pitch
{
    private static readonly int[] steps = [9, 11, 0, 2, 4, 5, 7];

    /// <summary>Reads the name of a tone at the start of the text. Returns the tone from 0 to 11, and the number of characters in its name.</summary>
    public static bool TryReadClass(ReadOnlySpan<char> text, out int tone, out int read)
    {
        (tone, read) = (0, 0);
        if (text.IsEmpty || char.ToLowerInvariant(text[0]) is not (>= 'a' and <= 'g')) return false;
        tone = steps[char.ToLowerInvariant(text[0]) - 'a'];
        read = 1;
        if (text.Length > 1 && text[1] == '#') (tone, read) = (tone + 1, 2);
        else if (text.Length > 1 && text[1] == 'b') (tone, read) = (tone - 1, 2);
        tone = (tone + 12) % 12;
        return true;
    }

    public static int Read(string text)
    {
        if (!TryReadClass(text, out _, out var read) || !int.TryParse(text.AsSpan(read), CultureInfo.InvariantCulture, out var octave))
            throw new FormatException($"'{text}' is no tone such as c4, f#5 or bb3");
        var accidental = read == 2 ? (text[1] == '#' ? 1 : -1) : 0;
        return ((octave + 1) * 12) + steps[char.ToLowerInvariant(text[0]) - 'a'] + accidental;
    }
}
