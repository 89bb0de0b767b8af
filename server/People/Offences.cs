using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Offensive words in sentences. Their letters may also stand in a harmless word, as in "Yamashita" and "badminton", so each place is judged by what is beside it. Chinese and most
/// Japanese has no borders between words: there only words count that are long enough.
/// </summary>
internal static class Offences
{
    /// <summary>Katakana words of this length are never part of another word by chance.</summary>
    private const int SurelyMeant = 6;

    /// <summary>Counts only whole: "administration" is harmless.</summary>
    private const string Admin = "admin";

    /// <summary>
    /// Too short for comments, which are searched without regard to borders: "big trouble" has the letters of a drug, "leave it at the door" those of an act. No name may hold them.
    /// </summary>
    public static readonly string[] Short =
    [
        "性行為", "部落民", "身障者", "三国人", "チンコ", "マンコ", "レイプ", "売春", "買春", "援交", "性交", "性器", "勃起", "射精", "精液", "乱交", "自慰", "気違", "低能", "池沼", "非人", "土人", "鮮人", "売女", "畜生", "大麻", "痴呆",
        "개년", "니미", "강간", "龜頭", "打砲", "靠杯", "靠北", "破麻", "破鞋", "智障", "腦殘", "做愛", "口交", "陰道", "脑残", "阴道", "去死",
    ];

    private static readonly string[] withBorders = [.. Short.Where(static x => IsKatakana(x[0]))];
    private static readonly string[] insults = [.. CommentWords.Insults, .. withBorders];
    private static readonly string[] all = [.. CommentWords.All, .. withBorders];

    public static bool AreIn(string text) => Array.Exists(insults, x => Find(x, text, 0) >= 0);

    /// <summary>Replaces each with as many asterisks, and so the names of those who pose as the game's staff.</summary>
    public static string Mask(string text)
    {
        foreach (var word in all)
        {
            for (var at = Find(word, text, 0); at >= 0; at = Find(word, text, at + word.Length))
                text = string.Concat(text.AsSpan(0, at), new string('*', word.Length), text.AsSpan(at + word.Length));
        }
        return text;
    }

    private static int Find(string word, string text, int start)
    {
        var at = text.IndexOf(word, start, StringComparison.OrdinalIgnoreCase);
        while (at >= 0 && IsPartOfAnother(word, at == 0 ? ' ' : text[at - 1], at + word.Length == text.Length ? ' ' : text[at + word.Length]))
            at = text.IndexOf(word, at + 1, StringComparison.OrdinalIgnoreCase);
        return at;
    }

    private static bool IsPartOfAnother(string word, char before, char after) =>
        IsLatin(word[0]) && (IsLatin(before) || IsLatin(after) && word.Equals(Admin, StringComparison.OrdinalIgnoreCase)) || IsKatakana(word[0]) && IsKatakana(before) || IsKatakana(word[^1]) && IsKatakana(after) && word.Length < SurelyMeant
        // In Chinese, whoever has undeserved luck has stepped into something.
        || word[^1] == '屎' && after is '運' or '运';

    private static bool IsLatin(char sign) => sign < '\u0370' && char.IsLetter(sign);

    private static bool IsKatakana(char sign) => sign is >= '\u30A1' and <= '\u30FA' or '\u30FC';
}
