using System.Globalization;
using System.Text;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Reduces a name to how it looks, so that "Wren", "WREN" and one with a Cyrillic letter are the same.</summary>
internal static class NameLooks
{
    /// <summary>Words of this length are never part of another word by chance.</summary>
    private const int SurelyMeant = 8;
    private const int SurelyMeantInKana = 6;

    /// <summary>Each letter with the similar letters, digits and signs.</summary>
    private static readonly Dictionary<char, char> twins = new[]
    {
        "aаα@", "bв", "cс", "dԁ", "eеёε", "hнһ", "jј", "kкκ", "liіιı1|!", "mм", "nη", "oоο0", "pрρ", "qԛ", "sѕ$", "tтτ", "uυ", "vν", "wԝω", "xхχ", "yуγ",
    }.SelectMany(static x => x[1..].Select(seen => (Seen: seen, As: x[0]))).ToDictionary(static x => x.Seen, static x => x.As);

    private static readonly HashSet<string> endings = [.. Offences.Endings.Select(Of)];

    /// <summary>Harmless words that contain an offensive one by chance.</summary>
    private static readonly string[] harmless = ["エセックス", "サセックス", "ミドルセックス", "土人形", "非人間", "大麻生", "大麻烦", "大麻煩", "非人类", "非人類", "新鮮人", "山陰道", "林陰道", "林阴道"];

    /// <summary>Names that would look official.</summary>
    private static readonly HashSet<string> reserved =
    [
        .. new[] { ChatConstants.SYSTEM_SOURCE, "Nightlore", "Moderator", "The Academy", "システム", "시스템", "系统", "系統", "学院", "學院", "학원" }.Select(Of),
    ];

    /// <summary>In sentences these are harmless verbs, or part of words such as "reputation".</summary>
    private static readonly string[] obsceneAlone = ["보지", "자지", "puta"];

    private static readonly (string Word, bool IsLatin)[] obscene =
        [.. CommentWords.All.Concat(Offences.Short).Concat(obsceneAlone).Select(static x => (Of(x), x[0] < '\u0370')).Distinct()];

    public static string Of(string name)
    {
        var look = new StringBuilder(name.Length);
        foreach (var letter in name.Normalize(NormalizationForm.FormKC).ToLowerInvariant().Normalize(NormalizationForm.FormD))
        {
            // Accents, and what asks for the coloured or the plain form of a sign.
            if (char.GetUnicodeCategory(letter) == UnicodeCategory.NonSpacingMark && letter is < '\u0370' or '\uFE0E' or '\uFE0F')
                continue;
            var seen = twins.GetValueOrDefault(letter, letter);
            if (char.IsLetterOrDigit(seen) || char.GetUnicodeCategory(seen) is UnicodeCategory.NonSpacingMark or UnicodeCategory.SpacingCombiningMark
                or UnicodeCategory.OtherSymbol or UnicodeCategory.Surrogate)
            {
                look.Append(seen);
            }
        }
        return look.Replace("rn", "m").Replace("vv", "w").ToString().Normalize(NormalizationForm.FormC);
    }

    /// <summary>Whether a name looks official, with or without a number at the end.</summary>
    public static bool IsReserved(string name)
    {
        var look = Of(name);
        return look.Contains(Of("Nightlore"), StringComparison.Ordinal) || reserved.Contains(look) || reserved.Contains(Of(name.TrimEnd([.. "0123456789 "])));
    }

    /// <summary>Whether a name contains an offensive word.</summary>
    public static bool IsObscene(string name)
    {
        name = harmless.Aggregate(name, static (text, word) => text.Replace(word, " ", StringComparison.Ordinal));
        var whole = Of(name);
        string[] parts = [.. PartsOf(name).Select(Of)];
        return Array.Exists(obscene, x => whole == x.Word || (MayStandAnywhere(x.Word, x.IsLatin) && whole.Contains(x.Word, StringComparison.Ordinal))
            || Array.Exists(parts,
                part => part == x.Word || (x.IsLatin && part.StartsWith(x.Word, StringComparison.Ordinal) && endings.Contains(part[x.Word.Length..]))));
    }

    /// <summary>
    /// Whether a word counts anywhere in a name. Short ones count only as a whole, because they are often part of others; Chinese ones always count.
    /// </summary>
    private static bool MayStandAnywhere(string word, bool isLatin) => isLatin
        ? word.Length >= SurelyMeant
        : word.Length > 1
            && (word.Any(static x => x is >= '\u3400' and <= '\u9FFF') || word.Length >= (word[0] is >= '\u3040' and <= '\u30FF' ? SurelyMeantInKana : 3));

    /// <summary>Splits a name into words, also at a capital letter or a change of the script.</summary>
    private static IEnumerable<string> PartsOf(string name)
    {
        var part = new StringBuilder();
        for (var i = 0; i < name.Length; i++)
        {
            var isLetter = char.IsLetterOrDigit(name[i]) || char.IsSurrogate(name[i]) || char.GetUnicodeCategory(name[i]) == UnicodeCategory.NonSpacingMark;
            if (part.Length > 0 && (!isLetter || (char.IsUpper(name[i]) && char.IsLower(name[i - 1]))
                || (!char.IsDigit(name[i]) && !char.IsDigit(name[i - 1]) && ScriptOf(name[i]) != ScriptOf(name[i - 1]))))
            {
                yield return part.ToString();
                part.Clear();
            }
            if (isLetter)
                part.Append(name[i]);
        }
        if (part.Length > 0)
            yield return part.ToString();
    }

    private static int ScriptOf(char letter) =>
        letter switch { < '\u3040' => 0, <= '\u309F' => 1, <= '\u30FF' => 2, >= '\uAC00' and <= '\uD7AF' => 3, >= '\uFF00' => 0, _ => 4 };
}
