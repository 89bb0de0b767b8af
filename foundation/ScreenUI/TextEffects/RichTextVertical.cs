using System.Globalization;
using System.Numerics;
using System.Text;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Writes a text from top to bottom: every line becomes a column, starting at the rectangle's pivot. Commas and full stops are at the upper right
/// of their place, or beside the character before them if they would be alone below the longest column.
/// </summary>
[Requires(typeof(Label))]
public sealed class RichTextVertical : Component
{
    private const int LongVowel = 0x30FC;

    /// <summary>The height of a character's centre above the baseline, as a part of the font size.</summary>
    private const float MiddleOfEm = 0.38f;
    private const int IdeographicComma = 0x3001;
    private const int IdeographicFullStop = 0x3002;

    [Authored] private bool m_RightToLeft;

    /// <summary>The languages that are written downwards; all others are written as usual. If the list is empty, every language is written downwards.</summary>
    [Authored] private List<string> m_Languages = [];
    private Label? _textComponent;

    /// <summary>Takes effect at the next change of the text.</summary>
    public bool rightToLeft { get => m_RightToLeft; set => m_RightToLeft = value; }

    protected override void OnEnabled()
    {
        _textComponent = GetComponent<Label>()!;
        _textComponent.LaidOut += OnPreRenderText;
        _textComponent.Rebuild();
    }

    protected override void OnDisabled()
    {
        if (_textComponent is not null)
            _textComponent.LaidOut -= OnPreRenderText;
    }

    private void OnPreRenderText(Label text)
    {
        var layout = text.Layout;
        if (layout.CharacterCount == 0 || m_Languages.Count > 0 && !m_Languages.Contains(Host.Part<StringTables>().SelectedLocale.Code))
            return;

        var size = layout.FontSize;
        var face = layout.Font.FaceInfo;
        var unit = size * face.Scale / face.PointSize;
        var columnAdvance = size + (face.LineHeight - face.AscentLine) * unit + text.LineSpacing;
        var quads = layout.Alter();
        var characters = layout.Characters;
        var longest = LongestColumn(layout);

        for (var column = 0; column < layout.Lines.Length; column++)
        {
            var line = layout.Lines[column];
            var left = m_RightToLeft ? -column * columnAdvance - size : column * columnAdvance;
            var down = 0f;
            for (var i = line.First; i < line.End; i++)
            {
                if (!IsVisible(characters[i]))
                    continue;

                var place = layout.QuadOf(i);
                var corner = place.TopLeft - new Vector2(layout.Bounds.X + characters[i].Origin, layout.BaselineOf(column));
                var to = corner + new Vector2(left, -down);
                if (IsQuarterWidthPunctuation_ja(characters[i].Code) && down > 0)
                    to += Hang(corner, place.TopRight - place.BottomLeft, size, i - line.First > longest && layout.Lines.Length > 1);

                quads[i].TakeCorners(place);
                quads[i].Move(to - place.TopLeft);
                if (Turns(characters[i].Code))
                    quads[i].Turn(new(left + characters[i].Advance / 2, MiddleOfEm * size - down), new(left + size / 2, MiddleOfEm * size - down));
                down += size;
            }
        }
    }

    /// <summary>Returns how far a comma or full stop moves: from the lower left to the upper right of its place, or beside the character before it.</summary>
    private static Vector2 Hang(Vector2 corner, Vector2 ink, float size, bool isBelowAll) =>
        isBelowAll ? new(size - corner.X, size) : new(size - ink.X - 2 * corner.X, corner.Y + ink.Y);

    /// <summary>Returns the place of the last character in the longest column, without the punctuation at its end.</summary>
    private static int LongestColumn(TextLayout layout)
    {
        var characters = layout.Characters;
        var longest = 0;
        foreach (var line in layout.Lines)
        {
            var last = line.VisibleEnd - 1;
            while (last >= 1 && (!IsVisible(characters[last]) || IsPunctuation(characters[last].Code)))
                last--;
            longest = Math.Max(longest, last - line.First);
        }
        return longest;
    }

    /// <summary>Returns whether a character is rotated in a column: brackets, dashes, long vowels and rows of dots.</summary>
    private static bool Turns(int code) => code is LongVowel or '…' or '‥' or '〜' or '～' or ':' or '：' or ';' or '；' or '=' or '＝'
        || Rune.IsValid(code)
            && Rune.GetUnicodeCategory(new(code)) is UnicodeCategory.OpenPunctuation or UnicodeCategory.ClosePunctuation or UnicodeCategory.DashPunctuation;

    private static bool IsQuarterWidthPunctuation_ja(int code) => code is IdeographicComma or IdeographicFullStop;

    private static bool IsVisible(in TextCharacter character) => !character.IsSpace && !character.IsNewLine;

    private static bool IsPunctuation(int code) => Rune.IsValid(code) && Rune.GetUnicodeCategory(new(code)) is
        UnicodeCategory.ConnectorPunctuation or UnicodeCategory.DashPunctuation or UnicodeCategory.OpenPunctuation or UnicodeCategory.ClosePunctuation
        or UnicodeCategory.InitialQuotePunctuation or UnicodeCategory.FinalQuotePunctuation or UnicodeCategory.OtherPunctuation;
}
