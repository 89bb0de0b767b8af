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
        if (name.EnumerateRunes().Any(IsBad))
            throw new Refusal(APIExceptionConstants.INVALID_NAME_BAD_CHAR);
        // Everybody reads it, whatever their language.
        if (content.BadWords.Any(x => x.IsIn(name)))
            throw new Refusal(APIExceptionConstants.INVALID_NAME);
        return name;
    }

    /// <summary>What looks like a style has no place in a name, either.</summary>
    private static bool IsBad(Rune letter) => letter.Value is '<' or '>' || IsUnreadable(letter);

    /// <summary>What can't be read, can't be seen or breaks the line.</summary>
    internal static bool IsUnreadable(Rune letter) => letter == Rune.ReplacementChar || Rune.GetUnicodeCategory(letter) is
        UnicodeCategory.Control or UnicodeCategory.Format or UnicodeCategory.LineSeparator or UnicodeCategory.ParagraphSeparator
        or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned or UnicodeCategory.Surrogate;
}
