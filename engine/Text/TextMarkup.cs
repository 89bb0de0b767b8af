using System.Globalization;
using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>
/// Reads the tags of a text: b, i, u, s, color, alpha, size, sup, sub, font, align, nobr, sprite and br.
/// Anything else stays text. &amp;lt; and &amp;amp; are read as &lt; and &amp;.
/// </summary>
public sealed class TextMarkup
{
    private const int LongestTag = 128;

    private readonly List<Tag> openTags = [];

    private enum Kind
    {
        Bold,
        Italic,
        Underline,
        Strikethrough,
        Color,
        Alpha,
        Size,
        Superscript,
        Subscript,
        Font,
        Align,
        NoBreak,
    }

    /// <summary>Escapes a text for use inside markup, so that its author can't style anything.</summary>
    public static string Escape(string text) =>
        text.AsSpan().IndexOfAny('<', '&') < 0 ? text : text.Replace("&", "&amp;").Replace("<", "&lt;");

    /// <summary>The text as it is read, without its tags.</summary>
    public static string Strip(string text)
    {
        var content = new TextContent();
        new TextMarkup().Read(text, content, null);
        return new string(CollectionsMarshal.AsSpan(content.Chars));
    }

    /// <param name="sprites">Finds pictures by name; without it they are left out.</param>
    internal void Read(string text, TextContent into, Func<string, Sprite?>? sprites)
    {
        openTags.Clear();
        for (var i = 0; i < text.Length;)
        {
            var letter = text[i];
            if (letter == '<' && ReadTag(text, i, into, sprites) is var length and > 0)
            {
                i += length;
            }
            else if (letter == '&' && ReadEntity(text.AsSpan(i)) is var (character, entityLength) && entityLength > 0)
            {
                into.Add(character, i);
                i += entityLength;
            }
            else
            {
                into.Add(letter, i++);
            }
        }
    }

    private static (char Character, int Length) ReadEntity(ReadOnlySpan<char> text) =>
        text.StartsWith("&lt;") ? ('<', 4)
        : text.StartsWith("&amp;") ? ('&', 5)
        : default;

    /// <summary>How long the tag is, or 0 when it is none.</summary>
    private int ReadTag(string text, int start, TextContent into, Func<string, Sprite?>? sprites)
    {
        var rest = text.AsSpan(start + 1, Math.Min(LongestTag, text.Length - start - 1));
        var end = rest.IndexOf('>');
        if (end < 1)
            return 0;

        var inside = rest[..end];
        var isClosing = inside[0] == '/';
        if (isClosing)
            inside = inside[1..];
        var nameEnd = inside.IndexOfAny('=', ' ');
        var name = nameEnd < 0 ? inside : inside[..nameEnd];
        var value = nameEnd < 0 ? default : inside[(nameEnd + 1)..].Trim().Trim('"');

        var isTag = isClosing ? value.IsEmpty && Close(name, into) : Open(name, value, start, into, sprites);
        return isTag ? end + 2 : 0;
    }

    private bool Open(ReadOnlySpan<char> name, ReadOnlySpan<char> value, int source, TextContent into, Func<string, Sprite?>? sprites)
    {
        switch (name)
        {
            case "br" or "br/":
                into.Add('\n', source);
                return true;
            case "sprite":
                if (value.StartsWith("name="))
                    value = value[5..].Trim('"');
                if (value.IsEmpty)
                    return false;
                if (sprites is null)
                    return true;
                if (sprites(value.ToString()) is not { } sprite)
                    return false;
                into.Add(sprite, source);
                return true;
        }

        if (KindOf(name) is not { } kind)
            return false;
        var tag = new Tag(kind);
        switch (kind)
        {
            case Kind.Color:
                if (!Color.TryParse(value.ToString(), out var color))
                    return false;
                tag.Color = color;
                break;
            case Kind.Alpha:
                if (!byte.TryParse(value.TrimStart('#'), NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var alpha))
                    return false;
                tag.Number = alpha / 255f;
                break;
            case Kind.Size:
                tag.IsPercent = value.EndsWith("%");
                if (!float.TryParse(value.TrimEnd('%'), NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var size) || size <= 0)
                    return false;
                tag.Number = tag.IsPercent ? size / 100 : size;
                break;
            case Kind.Align:
                if (!Enum.TryParse<TextAlign>(value, true, out var align))
                    return false;
                tag.Number = (int)align;
                break;
            case Kind.Font:
                if (value.IsEmpty)
                    return false;
                tag.Text = value.ToString();
                break;
            default:
                if (!value.IsEmpty)
                    return false;
                break;
        }
        openTags.Add(tag);
        into.Span = Combine();
        return true;
    }

    private bool Close(ReadOnlySpan<char> name, TextContent into)
    {
        if (KindOf(name) is not { } kind)
            return false;
        var last = openTags.FindLastIndex(x => x.Kind == kind);
        if (last < 0)
            return false;
        openTags.RemoveAt(last);
        into.Span = Combine();
        return true;
    }

    /// <summary>Returns the style that all open tags give together, in their order, because tags may overlap.</summary>
    private TextSpan Combine()
    {
        var span = new TextSpan();
        foreach (var tag in openTags)
        {
            span = tag.Kind switch
            {
                Kind.Bold => span with { Flags = span.Flags | TextFlags.Bold },
                Kind.Italic => span with { Flags = span.Flags | TextFlags.Italic },
                Kind.Underline => span with { Flags = span.Flags | TextFlags.Underline },
                Kind.Strikethrough => span with { Flags = span.Flags | TextFlags.Strikethrough },
                Kind.Color => span with { Color = tag.Color, Alpha = 1 },
                Kind.Alpha => span with { Alpha = tag.Number },
                Kind.Size when tag.IsPercent => span with { Scale = tag.Number },
                Kind.Size => span with { Size = tag.Number, Scale = 1 },
                Kind.Superscript => span with { Scale = span.Scale * 0.6f, BaselineShift = 0.36f },
                Kind.Subscript => span with { Scale = span.Scale * 0.6f, BaselineShift = -0.14f },
                Kind.Font => span with { Family = tag.Text },
                Kind.Align => span with { Align = (TextAlign)(int)tag.Number },
                Kind.NoBreak => span with { NoBreak = true },
                _ => span,
            };
        }
        return span;
    }

    private static Kind? KindOf(ReadOnlySpan<char> name) => name switch
    {
        "b" => Kind.Bold,
        "i" => Kind.Italic,
        "u" => Kind.Underline,
        "s" => Kind.Strikethrough,
        "color" => Kind.Color,
        "alpha" => Kind.Alpha,
        "size" => Kind.Size,
        "sup" => Kind.Superscript,
        "sub" => Kind.Subscript,
        "font" => Kind.Font,
        "align" => Kind.Align,
        "nobr" => Kind.NoBreak,
        _ => null,
    };

    private record struct Tag(Kind Kind)
    {
        public Color Color;
        public float Number;
        public bool IsPercent;
        public string? Text;
    }
}
