namespace Nightlore.Engine;

/// <summary>
/// The installed fonts to use for the game's two families. The same Chinese characters look different
/// in each language, so each has fonts of its own.
/// </summary>
internal static class FontFamilies
{
    public const string Sans = "sans";
    public const string Serif = "serif";

    /// <summary>Used on machines without a font for the language: Latin letters look as intended, and fallbacks write the other characters.</summary>
    private static readonly string[] latinSerifs = ["Georgia", "Cambria", "Times New Roman", "Noto Serif", "DejaVu Serif", "Liberation Serif"];
    private static readonly string[] latinSans = ["Segoe UI", "Helvetica Neue", "Noto Sans", "DejaVu Sans", "Liberation Sans"];

    private static readonly Dictionary<(string Family, string Region), string[]> Names = new()
    {
        [(Sans, "JP")] = ["Noto Sans CJK JP", "Noto Sans JP", "Hiragino Sans", "Yu Gothic UI", "Meiryo", .. latinSans],
        [(Sans, "SC")] = ["Noto Sans CJK SC", "Noto Sans SC", "PingFang SC", "Microsoft YaHei UI", "Microsoft YaHei", .. latinSans],
        [(Sans, "TC")] = ["Noto Sans CJK TC", "Noto Sans TC", "PingFang TC", "Microsoft JhengHei UI", "Microsoft JhengHei", .. latinSans],
        [(Sans, "KR")] = ["Noto Sans CJK KR", "Noto Sans KR", "Apple SD Gothic Neo", "Malgun Gothic", .. latinSans],
        [(Serif, "JP")] = ["Noto Serif CJK JP", "Noto Serif JP", "Hiragino Mincho ProN", "Yu Mincho", "MS PMincho", .. latinSerifs],
        [(Serif, "SC")] = ["Noto Serif CJK SC", "Noto Serif SC", "Songti SC", "SimSun", .. latinSerifs],
        [(Serif, "TC")] = ["Noto Serif CJK TC", "Noto Serif TC", "Songti TC", "PMingLiU", .. latinSerifs],
        [(Serif, "KR")] = ["Noto Serif CJK KR", "Noto Serif KR", "AppleMyungjo", "Batang", .. latinSerifs],
    };

    public static IEnumerable<string> Find(string family, string language) =>
        Names.TryGetValue((family.ToLowerInvariant(), RegionOf(language)), out var names) ? names : [family];

    private static string RegionOf(string language)
    {
        var code = language.ToLowerInvariant().Replace('_', '-');
        if (code.StartsWith("ko", StringComparison.Ordinal))
            return "KR";
        if (!code.StartsWith("zh", StringComparison.Ordinal))
            return "JP";
        return code.Contains("hant") || code.Contains("tw") || code.Contains("hk") ? "TC" : "SC";
    }
}
