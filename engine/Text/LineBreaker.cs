using System.Runtime.InteropServices;

namespace Nightlore.Engine;

/// <summary>Cuts a shaped text into lines of a given width, at any size.</summary>
/// <param name="slack">How much earlier than at the edge a line may end where a phrase does.</param>
internal readonly ref struct LineBreaker(ShapedText text, TextFormat format, float size, float slack = 0)
{
    /// <summary>Lets a text fit into exactly the width it asked for, despite rounding errors.</summary>
    public const float Tolerance = 0.05f;

    private readonly ReadOnlySpan<TextCharacter> characters = CollectionsMarshal.AsSpan(text.Characters);
    private readonly ReadOnlySpan<TextSpan> spans = CollectionsMarshal.AsSpan(text.Spans);
    private readonly float spacing = format.CharacterSpacing * size / 100;

    public float Size => size;

    /// <summary>Breaks the text into lines. Returns false if a word was too long for a line of its own and had to be cut.</summary>
    public bool Break(float width, List<TextLine> lines)
    {
        lines.Clear();
        var keepsWords = true;
        var i = 0;
        while (i < characters.Length)
        {
            var start = i;
            var (canBreakAt, phraseAt, phraseEnd) = (-1, -1, 0f);
            var endsParagraph = false;
            var x = 0f;
            for (; i < characters.Length; i++)
            {
                ref readonly var character = ref characters[i];
                if (character.IsNewLine)
                {
                    i++;
                    endsParagraph = true;
                    break;
                }
                if (i > start && (character.Traits & TextTraits.CanBreakBefore) != 0)
                    canBreakAt = i;
                if (i > start && (character.Traits & TextTraits.StartsPhrase) != 0)
                    (phraseAt, phraseEnd) = (i, x);

                var advance = AdvanceOf(character);
                if (x + advance - spacing > width + Tolerance && i > start && !character.IsSpace)
                {
                    keepsWords &= canBreakAt > 0;
                    if (phraseAt > 0 && x - phraseEnd <= slack)
                        i = phraseAt;
                    else if (canBreakAt > 0)
                        i = canBreakAt;
                    break;
                }
                x += advance;
            }
            lines.Add(Measure(start, i, endsParagraph || i == characters.Length));
        }
        if (characters.Length == 0 || characters[^1].IsNewLine)
            lines.Add(Measure(characters.Length, characters.Length, true));
        PlaceBaselines(CollectionsMarshal.AsSpan(lines));
        return keepsWords;
    }

    /// <summary>The width of the longest paragraph if it isn't broken into lines.</summary>
    public float WidestParagraph()
    {
        float widest = 0, x = 0, inked = 0;
        foreach (ref readonly var character in characters)
        {
            if (character.IsNewLine)
            {
                x = inked = 0;
                continue;
            }
            x += AdvanceOf(character);
            if (!character.IsSpace)
                inked = x - spacing;
            widest = MathF.Max(widest, inked);
        }
        return widest;
    }

    public float AdvanceOf(in TextCharacter character) => character.Width * spans[character.Span].SizeIn(size) + spacing;

    public static float HeightOf(ReadOnlySpan<TextLine> lines) =>
        lines.IsEmpty ? 0 : lines[^1].Baseline + lines[^1].Descent - (lines[0].Baseline - lines[0].Ascent);

    private TextLine Measure(int first, int end, bool endsParagraph)
    {
        var line = new TextLine { First = first, End = end, VisibleEnd = end, EndsParagraph = endsParagraph };
        while (line.VisibleEnd > first && characters[line.VisibleEnd - 1].IsSpace)
            line.VisibleEnd--;

        for (var i = first; i < line.VisibleEnd; i++)
            line.Width += AdvanceOf(characters[i]);
        if (line.VisibleEnd > first)
            line.Width -= spacing;

        if (spans.Length == 1)
        {
            (line.Ascent, line.Descent) = HeightsAt(size);
            return line;
        }
        var span = -1;
        for (var i = first; i < Math.Max(line.VisibleEnd, first + 1) && i < characters.Length; i++)
        {
            if (characters[i].Span == span)
                continue;
            span = characters[i].Span;
            var (ascent, descent) = HeightsAt(spans[span].BaselineShift != 0 ? size : spans[span].SizeIn(size));
            line.Ascent = MathF.Max(line.Ascent, ascent);
            line.Descent = MathF.Max(line.Descent, descent);
        }
        if (span < 0)
            (line.Ascent, line.Descent) = HeightsAt(size);
        return line;
    }

    /// <summary>Puts capital letters in the middle of the line's height, which suits kana and hangul too.</summary>
    private (float Ascent, float Descent) HeightsAt(float at)
    {
        var face = text.MainFont.FaceInfo;
        var scale = at * face.Scale / face.PointSize;
        var height = format.LineHeight > 0 ? format.LineHeight * at / format.Size : face.LineHeight * scale;
        var ascent = (height + face.CapLine * scale) / 2;
        return (ascent, height - ascent);
    }

    private void PlaceBaselines(Span<TextLine> lines)
    {
        var y = 0f;
        foreach (ref var line in lines)
        {
            line.Baseline = y + line.Ascent;
            y = line.Baseline + line.Descent + format.LineSpacing * size / 100;
            if (line.EndsParagraph)
                y += format.ParagraphSpacing * size / 100;
        }
    }
}
