using Nightlore.Engine;

namespace Brindle;

/// <summary>Notes of writers and translators on an entry. The running game doesn't read them.</summary>
public sealed record StringValueMetadata(string Value = "", string Column = "");

public enum TextFormatOption
{
    Bold,
    Italic,
    Underline,
    Strikethrough,
    FontSize,
    FontFamily,
    ForegroundColor,
    BackgroundColor,
    Link,
}

[Flags]
public enum TextFormatOptionFlags
{
    Bold = 1,
    Italic = 2,
    Underline = 4,
    Strikethrough = 8,
    FontSize = 16,
    FontFamily = 32,
    ForegroundColor = 64,
    BackgroundColor = 128,
    Link = 256,
}

public sealed record TextFormatRange(TextFormatOption FormatOption, (int, int)[] Ranges);

public sealed record TextFormatsMeta(TextFormatOptionFlags TextFormat, TextFormatRange[] Formats);

public enum TranslationStatus
{
    InProgress,
    ReadyForTranslation,
    Outsourced,
    Translated,
    Done,
    Duplicate,
}

public sealed record TranslationStatusMetadata(TranslationStatus Status = TranslationStatus.InProgress, string Comment = "")
{
    private static readonly (string Name, Color Color)[] looks =
    [
        ("In Progress", Color.White), ("Ready For Translation", new(0, 1, 1)), ("Outsourced", Color.White),
        ("Translated", new(0, 1, 1)), ("Done", new(0, 1, 0)), ("Duplicate", new(1, 0, 0)),
    ];

    public static readonly IReadOnlyDictionary<string, TranslationStatus> DisplayNameToEnum =
        Enum.GetValues<TranslationStatus>().ToDictionary(x => looks[(int)x].Name.ToLowerInvariant());

    public static Color GetColorForStatus(TranslationStatus status) => Enum.IsDefined(status) ? looks[(int)status].Color : Color.White;

    public static string GetStatusDisplayName(TranslationStatus status) => Enum.IsDefined(status) ? looks[(int)status].Name : "Unknown";

    public static TranslationStatus FromStatusDisplayName(string? text) => DisplayNameToEnum.GetValueOrDefault((text ?? "").ToLowerInvariant());
}

public sealed record WSizeMetadata(string Value = "")
{
    private const int Most = 256;

    /// <summary>Returns how many capital Ws fit on one line of a label. The label stays as it was.</summary>
    public static int DoCountWs(Label label)
    {
        var width = label.SceneObject.Rect.Width - label.Margin.Horizontal;
        if (width <= 0 || label.FontSize <= 0)
            return 0;

        var (text, wraps) = (label.Text, label.Wraps);
        label.Wraps = false;
        var fit = CollectionsSearch.UpperBoundSearch(1, Most + 1, count =>
        {
            label.Text = new('W', count);
            return label.Layout.PreferredWidth < width ? 0 : -1;
        });
        (label.Text, label.Wraps) = (text, wraps);
        return Math.Max(0, fit);
    }
}
