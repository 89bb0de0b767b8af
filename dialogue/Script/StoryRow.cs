using System.Text.RegularExpressions;

namespace Nightlore;

/// <summary>A line of a story's file that isn't empty. What follows // is for writers only.</summary>
internal sealed partial record StoryRow(int Number, int Indent, string Text)
{
    private const int TabWidth = 4;

    /// <summary>Only texts have ids, so that a text may begin with any word.</summary>
    public bool HasId => SplitTail(Text).Id is not null;

    public static List<StoryRow> Read(string text)
    {
        var rows = new List<StoryRow>();
        foreach (var (line, i) in text.ReplaceLineEndings("\n").Split('\n').Select((x, i) => (x, i)))
        {
            var content = Comment().Replace(line, "").Replace("\t", new(' ', TabWidth)).TrimEnd();
            if (content.Trim().Length > 0)
                rows.Add(new(i + 1, content.Length - content.TrimStart().Length, content.Trim()));
        }
        return rows;
    }

    /// <summary>
    /// The text, its id without the @, and its tags without the #. An id has a number or, like WesG, a capital letter at its end; a tag begins with a small
    /// letter: "room #B" and "to me @home" are text.
    /// </summary>
    public static (string Text, string? Id, string[] Tags) SplitTail(string text)
    {
        var tags = new List<string>();
        string? id = null;
        while (Tail().Match(text) is { Success: true } tail)
        {
            if (tail.Groups["sign"].Value == "#")
                tags.Insert(0, tail.Groups["name"].Value);
            else if (id is null)
                id = tail.Groups["name"].Value;
            else
                break;
            text = text[..tail.Index];
        }
        return (text.TrimEnd(), id, [.. tags]);
    }

    [GeneratedRegex(@"(^|\s)//.*$")]
    private static partial Regex Comment();

    [GeneratedRegex(@"(?:^|\s+)(?:(?<sign>@)(?<name>[A-Za-z0-9_-]*(?:[0-9][A-Za-z0-9_-]*|[a-z][A-Z]))|(?<sign>#)(?<name>[a-z][^\s#]*))\s*$")]
    private static partial Regex Tail();
}
