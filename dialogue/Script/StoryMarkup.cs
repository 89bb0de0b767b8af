using System.Text;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Reads the marks in a line's text: [e=smile], [hide]...[/hide], [e=smile actor=Wes]. "\[", "\#" and "\@" are the signs themselves, "\ " a blank that stays at
/// the start. "{0}" stands for a value and U+E000 for the player's name: both come in as plain text, which can mark and style nothing.
/// "_" is a full stop without a pause. Tags of labels, such as &lt;b&gt;, pass through.
/// </summary>
public static class StoryMarkup
{
    /// <summary>Stands where the player's name goes.</summary>
    public const char PlayerName = '\uE000';

    private const int LongestTag = 128;

    /// <exception cref="FormatException">A mark is not closed, or is none.</exception>
    public static StoryText Parse(string text, IReadOnlyList<string>? values = null, string playerName = "")
    {
        var shown = new StringBuilder(text.Length);
        var quietStops = new List<int>();
        var attributes = new List<StoryAttribute>();
        var open = new List<StoryAttribute>();
        for (var i = 0; i < text.Length; i++)
        {
            switch (text[i])
            {
                case '\\' when i + 1 < text.Length && text[i + 1] is '[' or ']' or '\\' or ' ' or '#' or '@':
                    shown.Append(text[++i]);
                    break;
                case '[':
                    i = ReadMark(text, i, shown.Length, values, playerName, open, attributes);
                    break;
                case '<' when TagEnd(text, i) is var end and > 0:
                    shown.Append(text, i, end - i + 1);
                    i = end;
                    break;
                case '{' when ValueAt(text, i, values) is var (value, end) && value is not null:
                    shown.Append(TextMarkup.Escape(value));
                    i = end;
                    break;
                case PlayerName:
                    shown.Append(TextMarkup.Escape(playerName));
                    break;
                case '_':
                    quietStops.Add(shown.Length);
                    shown.Append('.');
                    break;
                default:
                    shown.Append(text[i]);
                    break;
            }
        }
        attributes.AddRange(open);
        attributes.Sort(static (a, b) => a.Position.CompareTo(b.Position));
        return new(shown.ToString(), attributes) { QuietStops = quietStops };
    }

    /// <summary>Returns the text as written, for when its marks can't be read.</summary>
    public static StoryText Plain(string text, IReadOnlyList<string>? values = null, string playerName = "") =>
        new(ExpandSubstitutions(text, values).Replace(PlayerName.ToString(), TextMarkup.Escape(playerName)).Replace('_', '.'), []);

    /// <summary>Puts values in place of {0}, {1} and so on. A place without a value stays.</summary>
    public static string ExpandSubstitutions(string text, IReadOnlyList<string>? values)
    {
        for (var i = 0; i < values?.Count; i++)
            text = text.Replace($"{{{i}}}", values[i]);
        return text;
    }

    private static int ReadMark(
        string text, int start, int position, IReadOnlyList<string>? values, string playerName, List<StoryAttribute> open, List<StoryAttribute> attributes)
    {
        var end = text.IndexOf(']', start);
        if (end < 0)
            throw new StorySyntaxException(text[start..], $"'{text[start..]}' has no closing bracket; write \\[ for the bracket itself.");
        var inside = ExpandSubstitutions(text[(start + 1)..end], values).Replace(PlayerName.ToString(), playerName).Trim();
        if (inside.StartsWith('/'))
        {
            Close(inside[1..].Trim(), position, open, attributes);
            return end;
        }

        var properties = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase);
        var name = "";
        var tokens = DialogueUtility.SplitCommandText(inside);
        DialogueUtility.SanitizePairTokens(tokens);
        foreach (var (key, value, _) in tokens.Select(DialogueUtility.GetParamPair))
        {
            properties[key ?? value] = key is null ? "" : value;
            if (name.Length == 0)
                name = key ?? value;
        }
        if (name.Length == 0)
            throw new StorySyntaxException("[]", "'[]' marks nothing; write \\[ for the bracket itself.");
        open.Add(new(name, position, 0, properties));
        return end;
    }

    /// <summary>[/] closes all.</summary>
    private static void Close(string name, int position, List<StoryAttribute> open, List<StoryAttribute> attributes)
    {
        var first = open.FindLastIndex(x => name.Length == 0 || x.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        if (first < 0)
            throw new StorySyntaxException($"[/{name}]", $"'[/{name}]' closes nothing.");
        for (var i = first; i >= 0; i = name.Length == 0 ? i - 1 : -1)
        {
            attributes.Add(open[i] with { Length = position - open[i].Position });
            open.RemoveAt(i);
        }
    }

    private static int TagEnd(string text, int start)
    {
        var end = text.IndexOf('>', start, Math.Min(LongestTag, text.Length - start));
        return end > start + 1 && (char.IsAsciiLetter(text[start + 1]) || text[start + 1] == '/') ? end : -1;
    }

    private static (string? Value, int End) ValueAt(string text, int start, IReadOnlyList<string>? values)
    {
        var end = text.IndexOf('}', start);
        return end > start && int.TryParse(text.AsSpan((start + 1)..end), out var index) && index >= 0 && index < values?.Count
            ? (values[index], end) : (null, start);
    }
}
