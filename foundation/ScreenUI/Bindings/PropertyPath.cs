using System.Collections.Concurrent;
using System.Globalization;

namespace Brindle;

public enum PropertyPathPartKind
{
    Name,
    Index,
    Key,
}

/// <summary>One step of a path: a member's name, an index of a list, or a key of a dictionary.</summary>
public readonly record struct PropertyPathPart(PropertyPathPartKind Kind, string Name, int Index = 0)
{
    public static PropertyPathPart Member(string name) => new(PropertyPathPartKind.Name, name);

    public override string ToString() => Kind switch
    {
        PropertyPathPartKind.Index => $"[{Index}]",
        PropertyPathPartKind.Key => $"[\"{Name}\"]",
        _ => Name,
    };
}

/// <summary>Parses paths such as <c>Player.Items[0].Prices["Gold"]</c>. Each path is parsed once, because templates repeat the same few.</summary>
public static class PropertyPath
{
    private static readonly ConcurrentDictionary<string, PropertyPathPart[]> known = [];

    /// The path is malformed; the message contains the position.
    public static PropertyPathPart[] Parse(string path) => known.TryGetValue(path, out var parts) ? parts : known.GetOrAdd(path, Read);

    private static PropertyPathPart[] Read(string path)
    {
        var parts = new List<PropertyPathPart>();
        var at = 0;
        while (at < path.Length)
        {
            if (path[at] == '[')
            {
                parts.Add(ReadBracket(path, ref at));
                continue;
            }
            if (parts.Count > 0 && path[at++] != '.')
                throw Broken(path, at - 1);

            var end = path.AsSpan(at).IndexOfAny('.', '[');
            var name = end < 0 ? path[at..] : path.Substring(at, end);
            if (name.Length == 0 || name.Contains(']'))
                throw Broken(path, at);
            parts.Add(PropertyPathPart.Member(name));
            at += name.Length;
        }
        return [.. parts];
    }

    private static PropertyPathPart ReadBracket(string path, ref int at)
    {
        var isKey = at + 1 < path.Length && path[at + 1] == '"';
        var end = path.IndexOf(isKey ? "\"]" : "]", at + (isKey ? 2 : 1), StringComparison.Ordinal);
        if (end < 0)
            throw Broken(path, at);

        var text = path[(at + (isKey ? 2 : 1))..end];
        if (!isKey && !int.TryParse(text, NumberStyles.None, CultureInfo.InvariantCulture, out _))
            throw Broken(path, at);
        at = end + (isKey ? 2 : 1);
        return isKey ? new(PropertyPathPartKind.Key, text) : new(PropertyPathPartKind.Index, "", int.Parse(text, CultureInfo.InvariantCulture));
    }

    private static FormatException Broken(string path, int at) =>
        new($"The property path '{path}' breaks off at character {at + 1}; write names with dots, [0] or [\"key\"].");
}
