using System.Globalization;

namespace Duskmere;

public static class StringExtensions
{
    private static readonly char[] pathSeparators = ['/', '\\'];

    /// <summary>What follows the last dot; null without a dot.</summary>
    public static string? PathExtension(this string? text)
    {
        var dot = text?.LastIndexOf('.') ?? -1;
        return dot < 0 ? null : text![(dot + 1)..];
    }

    public static string RemoveExtension(this string text) =>
        string.IsNullOrEmpty(text.PathExtension()) ? text : text[..text.LastIndexOf('.')];

    public static string LastPathComponent(this string text) => text[(text.LastIndexOfAny(pathSeparators) + 1)..];

    public static string CapitalizeFirstLowerRest(this string text) => char.ToUpper(text[0]) + text[1..].ToLower();

    public static string? Truncate(this string? input, int maxLength, string truncateString = "...")
    {
        if (string.IsNullOrEmpty(input))
        {
            return null;
        }

        return maxLength < input.Length ? input[..maxLength] + truncateString : input;
    }

    public static bool HasDisallowedCharacters(this string? text, bool allowNewLines = false) =>
        text != null && text.Any(c => c is '#' or '\t' or '\r' or '"' or '\b' or '\f' or '\\' or '\'' || (c == '\n' && !allowNewLines));

    /// <summary>"Card12" is Card and 12.</summary>
    public static (string Name, int Number) SplitNameAndNumber(this string text)
    {
        var digit = text.AsSpan().IndexOfAnyInRange('0', '9');
        return digit >= 0
            ? (text[..digit], int.Parse(text.AsSpan(digit), NumberStyles.None, CultureInfo.InvariantCulture))
            : throw new FormatException("String was not in proper format blahblah2");
    }
}
