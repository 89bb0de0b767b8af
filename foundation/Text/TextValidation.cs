using System.Text.RegularExpressions;

namespace Brindle;

/// <summary>Checks texts that players type.</summary>
public static partial class TextValidation
{
    public static bool ValidateNumber(string text, long min, long max) => long.TryParse(text, out var value) && ValidateNumber(value, min, max);

    public static bool ValidateNumber(long value, long min, long max) => min <= value && value <= max;

    public static bool ValidateUserText(string text, int minLength, int maxLength, bool allowNewLines, bool allowSingleBlank)
    {
        if (text.Length > maxLength || text.Length < minLength)
            return false;
        if (text.Length > 0 && char.IsWhiteSpace(text[0]) && !(allowSingleBlank && text.Length == 1))
            return false;
        return !text.AsSpan().ContainsAny("#\"'\\\t\r\b\f") && (allowNewLines || !text.Contains('\n'));
    }

    public static bool HasRichText(string text) => Tag().IsMatch(text);

    /// <summary>Returns whether a text for other players contains the player's restore code, which gives access to the account.</summary>
    public static bool HoldsCode(string text, string? code) => code is { Length: > 0 } && text.Contains(code, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// A typed code or number without what doesn't change how it reads: spaces, and the wide characters of keyboards for Japanese, Chinese and Korean.
    /// </summary>
    public static string ReadCode(string typed) =>
        string.Concat(typed.Where(static x => !char.IsWhiteSpace(x)).Select(static x => x is >= '！' and <= '～' ? (char)(x - '！' + '!') : x));

    [GeneratedRegex("<[^>]+>")]
    private static partial Regex Tag();
}
