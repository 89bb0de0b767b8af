using System.Globalization;
using System.Numerics;
using System.Text;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Writes a text from top to bottom: every line becomes a column, starting at the rect's pivot. Commas and full stops hang at the side
/// of the character before them, or below the longest column.
/// </summary>
[Requires(typeof(Label))]
public sealed class RichTextVertical : Component
{
    private const int IdeographicComma = 0x3001;
    private const int IdeographicFullStop = 0x3002;

    [Authored] private bool m_RightToLeft;
    private Label? _textComponent;

    /// <summary>Shown at the next change of the text.</summary>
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
        if (layout.CharacterCount == 0)
            return;

        var size = layout.FontSize;
        var face = layout.Font.FaceInfo;
        var unit = size * face.Scale / face.PointSize;
        var columnAdvance = size + (face.LineHeight - face.AscentLine) * unit + text.LineSpacing;
        var quads = layout.Alter();
        var characters = layout.Characters;
        var longest = LongestColumn(layout);
        var side = m_RightToLeft ? -1 : 1;

        for (var column = 0; column < layout.Lines.Length; column++)
        {
            var line = layout.Lines[column];
            var down = 0f;
            var former = default(Ink);
            for (var i = line.First; i < line.End; i++)
            {
                if (!IsVisible(characters[i]))
                    continue;

                var place = layout.QuadOf(i);
                var ink = Ink.Of(place, layout.Bounds.X + characters[i].Origin, layout.BaselineOf(column));
                var from = m_RightToLeft ? place.TopRight : place.TopLeft;
                var to = new Vector2(side * (column * columnAdvance + ink.Left), ink.Top - down);
                if (IsQuarterWidthPunctuation_ja(characters[i].Code) && down > 0)
                    to += Hang(ink, former, size, i - line.First > longest && layout.Lines.Length > 1);

                quads[i].TakeCorners(place);
                quads[i].Move(to - from);
                down += size;
                former = ink;
            }
        }
    }

    /// <summary>Up and to the right of its place; what would stand alone below the longest column goes beside the character before it.</summary>
    private Vector2 Hang(Ink ink, Ink former, float size, bool isBelowAll)
    {
        var up = ink.Top + ink.Height;
        if (isBelowAll)
            return new(m_RightToLeft ? ink.Left + ink.Width : former.Width - former.Left, size);
        return new(m_RightToLeft ? 0 : size - ink.Width, up);
    }

    /// <summary>The place of its last character, without the punctuation at its end.</summary>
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

    private static bool IsQuarterWidthPunctuation_ja(int code) => code is IdeographicComma or IdeographicFullStop;

    private static bool IsVisible(in TextCharacter character) => !character.IsSpace && !character.IsNewLine;

    private static bool IsPunctuation(int code) => Rune.IsValid(code) && Rune.GetUnicodeCategory(new(code)) is
        UnicodeCategory.ConnectorPunctuation or UnicodeCategory.DashPunctuation or UnicodeCategory.OpenPunctuation or UnicodeCategory.ClosePunctuation
        or UnicodeCategory.InitialQuotePunctuation or UnicodeCategory.FinalQuotePunctuation or UnicodeCategory.OtherPunctuation;

    /// <summary>A character's ink, from its pen and baseline.</summary>
    private readonly record struct Ink(float Left, float Top, float Width, float Height)
    {
        public static Ink Of(in TextQuad quad, float pen, float baseline) =>
            new(quad.BottomLeft.X - pen, quad.TopRight.Y - baseline, quad.TopRight.X - quad.BottomLeft.X, quad.TopRight.Y - quad.BottomLeft.Y);
    }
}
