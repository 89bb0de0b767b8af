using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>The UTF-16 characters of a text without its tags, each with its position in the original text and the style that the tags give it.</summary>
internal sealed class TextContent
{
    public const char ObjectReplacement = '\uFFFC';

    private short span;

    public List<char> Chars { get; } = [];
    public List<int> Sources { get; } = [];
    public List<short> SpanOf { get; } = [];
    public List<TextSpan> Spans { get; } = [new()];
    public List<Sprite> Sprites { get; } = [];

    /// <summary>The style of the characters that are added from now on.</summary>
    public TextSpan Span
    {
        set
        {
            var known = Spans.IndexOf(value);
            if (known < 0)
            {
                known = Spans.Count;
                Spans.Add(value);
            }
            span = (short)known;
        }
    }

    public ReadOnlySpan<char> Text => CollectionsMarshal.AsSpan(Chars);

    public void Clear()
    {
        Chars.Clear();
        Sources.Clear();
        SpanOf.Clear();
        Sprites.Clear();
        CollectionsMarshal.SetCount(Spans, 1);
        span = 0;
    }

    /// <summary>Every kind of line end becomes one '\n'; other control characters are dropped.</summary>
    public void Add(char letter, int source)
    {
        if (letter is '\v' or '\u2028' or '\u2029')
            letter = '\n';
        if (letter < ' ' && letter is not ('\n' or '\t'))
            return;
        Chars.Add(letter);
        Sources.Add(source);
        SpanOf.Add(span);
    }

    public void Add(Sprite sprite, int source)
    {
        Add(ObjectReplacement, source);
        Sprites.Add(sprite);
    }

    public void AddPlain(string text)
    {
        for (var i = 0; i < text.Length; i++)
            Add(text[i], i);
    }
}
