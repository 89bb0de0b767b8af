using System.Collections.Concurrent;

namespace Brindle;

/// <summary>
/// The content of a binding string: <c>Item.Name</c>, or <c>Item.Name, Source: ShopView</c> with a <see cref="SourceType"/> or the source's class.
/// </summary>
internal sealed record BindingText(string Path, SourceType SourceType, string? SourceTypeName)
{
    private const string Keyword = "Source";
    private static readonly char[] notInPaths = ['=', ',', ':', ' '];
    private static readonly ConcurrentDictionary<string, BindingText> known = [];
    private static readonly BindingText nothing = new("", SourceType.Local, null);

    public bool BindsNothing => Path.Length == 0;

    public static BindingText Parse(string? text) => string.IsNullOrEmpty(text) ? nothing : known.GetOrAdd(text, Read);

    /// <summary>The first item that can be a path is the path, the first other one that names a source is the source.</summary>
    private static BindingText Read(string text)
    {
        string? path = null;
        (SourceType Kind, string? Name)? source = null;
        foreach (var item in text.Split(',', StringSplitOptions.TrimEntries))
        {
            if (path is null && IsPathValid(item))
                path = item;
            else if (source is null && TryParseSource(item, out var kind, out var name))
                source = (kind, name);
        }
        return new(path ?? "", source?.Kind ?? SourceType.Local, source?.Name);
    }

    public static bool IsPathValid(string item) =>
        item.Length > 0 && item.IndexOfAny(notInPaths) < 0 && !item.StartsWith("Source:", StringComparison.Ordinal);

    public static bool TryParseSource(string item, out SourceType kind, out string? name)
    {
        (kind, name) = (SourceType.Local, null);
        var at = item.IndexOf(Keyword, StringComparison.Ordinal);
        if (at < 0)
            return false;
        var rest = item.AsSpan(at + Keyword.Length).TrimStart();
        if (rest.Length == 0 || rest[0] is not ('=' or ':'))
            return false;
        var value = rest[1..].Trim();
        if (value.Length == 0)
            return false;
        if (!Enum.TryParse(value, ignoreCase: true, out kind))
            (kind, name) = (SourceType.Local, value.ToString());
        return true;
    }
}
