using System.Text;

namespace Duskmere;

public static partial class CommonUtils
{
    public static bool IsCJKCharacter(char c) =>
        c is (>= '\u4E00' and <= '\u9FFF') or (>= '\u3040' and <= '\u309F') or (>= '\u30A0' and <= '\u30FF');

    public static int CountCJKCharacters(string text) => text.Count(IsCJKCharacter);

    /// <summary>Masks what could style, break or forge a line, then every banned word.</summary>
    public static string? SanitizeText(string? text, bool allowNewLines, List<string> bannedWords)
    {
        if (string.IsNullOrEmpty(text))
        {
            return text;
        }

        var clean = new StringBuilder(text.Length);
        foreach (var c in text)
        {
            var masked = c is '<' or ';' or '#' or '\t' or '\r' or '"' or '\b' or '\f' or '\\' or '\'' or '`'
                || (c == '\n' && !allowNewLines);
            clean.Append(masked ? '*' : c);
        }

        return MaskWords(clean.ToString(), bannedWords);
    }

    /// <summary>Replaces each word with as many asterisks. Letters that an earlier word has replaced can't match a later one.</summary>
    public static string MaskWords(string text, List<string> words) =>
        words.Aggregate(text, static (current, word) =>
            current.Contains(word, StringComparison.OrdinalIgnoreCase)
                ? current.Replace(word, new string('*', word.Length), StringComparison.OrdinalIgnoreCase) : current);
}
