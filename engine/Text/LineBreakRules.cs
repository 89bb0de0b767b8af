using System.Buffers;

namespace Nightlore.Engine;

/// <summary>Where a line may end. Japanese and Chinese break nearly anywhere, Korean and Latin at spaces.</summary>
internal static class LineBreakRules
{
    private static readonly SearchValues<char> NeverFirst = SearchValues.Create(
        "、。，．・·‧：；？！,.:;?!/%％‰℃°)）]］}｝〕〉》」』】〙〗〟’”»›ー―‐‑–〜～゛゜ヽヾゝゞ々〻‼⁇⁈⁉｡､･ｰﾞﾟ｣"
        + "ぁぃぅぇぉっゃゅょゎゕゖァィゥェォッャュョヮヵヶㇰㇱㇲㇳㇴㇵㇶㇷㇸㇹㇺㇻㇼㇽㇾㇿｧｨｩｪｫｬｭｮｯ");

    private static readonly SearchValues<char> NeverLast = SearchValues.Create("(（[［{｛〔〈《「『【〘〖〝‘“«‹｢$＄¥￥£￡");

    private static readonly SearchValues<char> Pairs = SearchValues.Create("…‥—―");

    /// <summary>What follows て and で as a word of its own, as in 待って|いる.</summary>
    private static readonly SearchValues<char> AfterTe = SearchValues.Create("いおくしみあ"), AfterDe = SearchValues.Create("いおくみあ");

    /// <summary>The particles that follow の directly.</summary>
    private static readonly SearchValues<char> NotAfterNo = SearchValues.Create("はがをにでもだかよねみ");

    private static readonly SearchValues<char> Stems = SearchValues.Create("きぎしじちりみびけげせぜてれめべえ");

    /// <param name="atSpacesOnly">True for Korean, in which lines end only at spaces, even between Chinese characters.</param>
    public static bool CanBreak(int before, int after, bool atSpacesOnly)
    {
        if (IsSpace(after) || after == '\n' || IsGlue(before) || IsGlue(after) || Contains(NeverFirst, after))
            return false;
        if (IsSpace(before) || before == 0x200B)
            return true;
        // A straight quote may open or close, so no line breaks on either side of it.
        if (before is '"' or '\'' || after is '"' or '\'')
            return false;
        if (Contains(NeverLast, before) || before == after && Contains(Pairs, before))
            return false;
        if (IsWithinWord(before, after))
            return false;
        // A number keeps its unit: 4時間, 3人.
        if (IsDigit(before) && IsWide(after) || before is '時' && after is '間' || before is '小' && after is '时' or '時')
            return false;
        if (before is '-' or '/' or 0x2010 or 0x2013 or 0x2014)
            return !IsDigit(after);
        return !atSpacesOnly && !IsHangul(before) && !IsHangul(after) && (IsWide(before) || IsWide(after));
    }

    /// <summary>
    /// True where a Japanese word certainly goes on: after a double consonant, within a foreign word, where its ending in hiragana begins, before a sound
    /// that begins hardly a word, and within the commonest endings.
    /// </summary>
    private static bool IsWithinWord(int before, int after) =>
        before is 'っ' or 'ッ' || IsKatakana(before) && IsKatakana(after) || IsIdeograph(before) && IsHiragana(after)
            || after is 'ん' or 'を'
            || after is 'ら' or 'り' or 'る' or 'れ' or 'ろ' && before != 'の' && (IsHiragana(before) || IsKatakana(before) || IsIdeograph(before))
            || (before, after) is ('ま', 'す' or 'せ' or 'し') or ('で', 'す' or 'し') or ('し', 'た') or ('な', 'い') or ('ろ' or 'ょ', 'う') or ('ん', 'で' or 'だ')
                or ('か', '月') or ('く', 'だ') or ('だ', 'さ') or ('さ', 'い') or ('こ', 'と');

    /// <summary>
    /// True if a phrase ends between two characters where a line may break: at a space, after a comma, and in Japanese mostly where hiragana end. But the
    /// polite prefixes お and ご belong to the word after them, and so does the stem of a verb between two Chinese characters, as in 贈り物.
    /// </summary>
    /// <param name="earlier">The character before <paramref name="before"/>.</param>
    public static bool EndsPhrase(int earlier, int before, int after)
    {
        if (IsSpace(before) || before is '、' or '。' or '，' or '；' or '：' or '！' or '？' or 'を')
            return true;
        if (IsHiragana(after))
            return before == 'て' && Contains(AfterTe, after) || before == 'で' && Contains(AfterDe, after) || before == 'の' && !Contains(NotAfterNo, after);
        return before is '」' or '』' or '）' || after is '「' or '『' or '（'
            || IsHiragana(before) && before is not ('お' or 'ご') && !(Contains(Stems, before) && IsIdeograph(earlier) && IsIdeograph(after));
    }

    public static bool IsSpace(int code) => code is ' ' or '\t' or 0x3000 or 0x1680 or (>= 0x2000 and <= 0x200A and not 0x2007) or 0x205F;

    /// <summary>True for characters that are as wide as high: Chinese characters, kana, their punctuation, and pictures.</summary>
    public static bool IsWide(int code) =>
        code is >= 0x2E80 and <= 0xA4CF or >= 0xF900 and <= 0xFAFF or >= 0xFE30 and <= 0xFE4F or >= 0xFF01 and <= 0xFFEF or >= 0x1F000 and <= 0x3FFFF
            or TextContent.ObjectReplacement or 0x2026 or 0x2014 or 0x2015 or >= 0x2600 and <= 0x27BF;

    public static bool IsHiragana(int code) => code is >= 0x3041 and <= 0x309F;

    private static bool IsKatakana(int code) => code is >= 0x30A1 and <= 0x30FA or 0x30FC or >= 0x31F0 and <= 0x31FF or >= 0xFF66 and <= 0xFF9F;

    private static bool IsIdeograph(int code) => code is >= 0x4E00 and <= 0x9FFF or '々';

    private static bool IsGlue(int code) => code is 0xA0 or 0x2060 or 0x202F or 0x2007 or 0xFEFF;

    private static bool IsHangul(int code) => code is >= 0xAC00 and <= 0xD7A3 or >= 0x1100 and <= 0x11FF or >= 0x3130 and <= 0x318F;

    private static bool IsDigit(int code) => code is >= '0' and <= '9';

    private static bool Contains(SearchValues<char> values, int code) => code <= char.MaxValue && values.Contains((char)code);
}
