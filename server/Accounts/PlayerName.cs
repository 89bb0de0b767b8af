using System.Globalization;
using System.Text;
using Duskmere;

namespace Nightlore.Server;

/// <summary>What a player may be called.</summary>
internal static class PlayerName
{
    private const int MaxLength = 14;

    /// <summary>Gives the name without the blanks around it, or refuses it.</summary>
    public static string Check(string typed, WorldContent content)
    {
        var name = typed.Trim();
        if (name.Length == 0 && typed.Length > 0)
            throw new Refusal(APIExceptionConstants.INVALID_NAME_NO_BLANKS);
        if (name.Length is < 1 or > MaxLength)
            throw new Refusal(APIExceptionConstants.INVALID_NAME_LENGTH);
        // A mark, such as an accent, is seen only on a letter before it.
        if (name.EnumerateRunes().Any(IsBad) || Rune.GetUnicodeCategory(name.EnumerateRunes().First()) is UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark)
            throw new Refusal(APIExceptionConstants.INVALID_NAME_BAD_CHAR);
        // Everybody reads it, whatever their language.
        if (content.BadWords.Any(x => x.IsIn(name)))
            throw new Refusal(APIExceptionConstants.INVALID_NAME);
        return name;
    }

    /// <summary>What looks like a style has no place in a name, either.</summary>
    private static bool IsBad(Rune letter) => letter.Value is '<' or '>' || IsUnreadable(letter);

    /// <summary>What can't be read, can't be seen or breaks the line.</summary>
    internal static bool IsUnreadable(Rune letter) => letter == Rune.ReplacementChar || IsBlank(letter) || Rune.GetUnicodeCategory(letter) is
        UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator
        or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned or UnicodeCategory.Surrogate;

    /// <summary>Letters, symbols and marks by their category, and yet nothing to see: the fillers of Korean and Khmer, braille without dots, joiners.</summary>
    private static bool IsBlank(Rune letter) => letter.Value is 0x034F or 0x115F or 0x1160 or 0x17B4 or 0x17B5 or >= 0x180B and <= 0x180F or 0x2800 or 0x3164 or 0xFFA0
        or >= 0xE0100 and <= 0xE01EF;
}
