using System.Globalization;
using System.Numerics;
using System.Text;

namespace Nightlore.Engine;

public sealed partial class TextLayout
{
    /// <summary>True when the character has ink and is drawn now.</summary>
    public bool IsVisible(int character)
    {
        var all = Characters;
        ref readonly var it = ref all[character];
        return character < VisibleEnd && it.Line >= FirstShownLine && it.Line < EndShownLine && character < lines[it.Line].VisibleEnd
            && !it.IsSpace && (it.GlyphCount > 0 || (it.Traits & TextTraits.Picture) != 0);
    }

    /// <summary>The baseline of a line in the box's space.</summary>
    public float BaselineOf(int line)
    {
        Arrange();
        return Top - (lines[line].Baseline - PageTop);
    }

    /// <summary>A line with all its height, from its first to its last character.</summary>
    public Rect BoxOf(int line)
    {
        var baseline = BaselineOf(line);
        var it = lines[line];
        return new(Bounds.X + it.Left, baseline - it.Descent, it.Width, it.Ascent + it.Descent);
    }

    /// <summary>Returns the word that contains a character, as a double click selects it, or the character alone if it is no letter or digit.</summary>
    public TextWord WordAt(int character)
    {
        var all = Characters;
        if (all.IsEmpty)
            return default;
        character = Math.Clamp(character, 0, all.Length - 1);
        var (first, end) = (character, character + 1);
        if (!IsLetter(all[character].Code))
            return new(first, end);
        while (first > 0 && IsLetter(all[first - 1].Code))
            first--;
        while (end < all.Length && IsLetter(all[end].Code))
            end++;
        return new(first, end);
    }

    public void CollectWords(List<TextWord> into)
    {
        into.Clear();
        for (var i = 0; i < CharacterCount;)
        {
            var word = WordAt(i);
            if (IsLetter(Characters[i].Code))
                into.Add(word);
            i = word.End;
        }
    }

    /// <summary>The character nearest to a point, or -1 in an empty text.</summary>
    public int FindNearest(Vector2 point)
    {
        var line = Lines[NearestLine(point.Y)];
        var x = point.X - Bounds.X;
        var nearest = -1;
        for (var i = line.First; i < line.End && (nearest < 0 || Characters[i].Origin <= x); i++)
        {
            if (!Characters[i].IsNewLine || nearest < 0)
                nearest = i;
        }
        return nearest >= 0 ? nearest : CharacterCount - 1;
    }

    /// <summary>The place between characters where a click sets the caret; 0 is before the first.</summary>
    public int FindCaret(Vector2 point)
    {
        var line = Lines[NearestLine(point.Y)];
        var x = point.X - Bounds.X;
        var caret = line.First;
        while (caret < line.End && !Characters[caret].IsNewLine && x > Characters[caret].Origin + Characters[caret].Advance / 2)
            caret++;
        return caret == line.End && caret < CharacterCount ? caret - 1 : caret;
    }

    /// <summary>The place of a caret: a rect without width, as high as its line of text.</summary>
    public Rect CaretRect(int caret)
    {
        var all = Characters;
        var index = caret < all.Length ? all[Math.Max(0, caret)].Line : lines.Count - 1;
        var line = lines[index];
        var x = caret < all.Length ? all[Math.Max(0, caret)].Origin
            : line.End > line.First ? all[^1].Origin + all[^1].Advance
            : line.Left;
        return new(Bounds.X + x, BaselineOf(index) - line.Descent, 0, line.Ascent + line.Descent);
    }

    /// <summary>Returns the caret's place some lines further down or up, as near below or above as possible.</summary>
    public int MoveCaret(int caret, int linesDown)
    {
        var from = CaretRect(caret);
        var line = caret < CharacterCount ? Characters[caret].Line : lines.Count - 1;
        var to = line + linesDown;
        return to < 0 ? 0 : to >= lines.Count ? CharacterCount : FindCaret(new(from.X, BoxOf(to).Center.Y));
    }

    /// <summary>One rect for each line that the range touches.</summary>
    public void CollectSelection(int first, int end, List<Rect> into)
    {
        into.Clear();
        var all = Characters;
        first = Math.Max(first, 0);
        end = Math.Min(end, all.Length);
        while (first < end)
        {
            var line = all[first].Line;
            var last = Math.Min(end, lines[line].End) - 1;
            var left = all[first].Origin;
            var right = all[last].Origin + all[last].Advance;
            if (line >= FirstShownLine && line < EndShownLine)
                into.Add(new(Bounds.X + left, BaselineOf(line) - lines[line].Descent, right - left, lines[line].Ascent + lines[line].Descent));
            first = last + 1;
        }
    }

    /// <summary>Converts a caret's place to a position in the original text, tags included.</summary>
    public int SourceOf(int caret) => caret >= CharacterCount ? Text.Length : Characters[Math.Max(0, caret)].Source;

    public int CaretOf(int source)
    {
        var all = Characters;
        var caret = 0;
        while (caret < all.Length && all[caret].Source < source)
            caret++;
        return caret;
    }

    /// <summary>The place of a picture, centred on the height of capital letters; y counts from the baseline.</summary>
    internal Rect PictureBox(in TextCharacter character)
    {
        var size = shaped.Spans[character.Span].SizeIn(fontSize);
        var height = size * ShapedText.PictureHeight;
        var face = shaped.MainFont.FaceInfo;
        return new(character.Origin, (face.CapLine / face.PointSize * size - height) / 2, character.Width * size, height);
    }

    /// <summary>The line under or through a character; y counts from the baseline.</summary>
    internal Rect DecorationRect(in TextCharacter character, TextFlags flag)
    {
        var face = shaped.MainFont.FaceInfo;
        var span = shaped.Spans[character.Span];
        var unit = span.SizeIn(fontSize) / face.PointSize;
        var (middle, height) = flag == TextFlags.Underline
            ? (face.UnderlineOffset, face.UnderlineThickness)
            : (face.StrikethroughOffset, face.StrikethroughThickness);
        height = MathF.Max(1, height * unit);
        return new(character.Origin, middle * unit + span.BaselineShift * fontSize - height / 2, character.Advance, height);
    }

    private static bool IsLetter(int code) => Rune.IsValid(code) && (Rune.IsLetterOrDigit(new(code)) || code == '\'' || code == '’')
        || Rune.IsValid(code) && Rune.GetUnicodeCategory(new(code)) == UnicodeCategory.NonSpacingMark;

    private int NearestLine(float y)
    {
        var line = FirstShownLine;
        while (line < EndShownLine - 1 && y < BaselineOf(line) - lines[line].Descent)
            line++;
        return line;
    }
}
