using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Reveals a story's line character by character. All of it is laid out from the start, so no word ever jumps to the next line.
/// It reports how far it has come in the text, because faces change at certain places.
/// </summary>
public sealed class LineTypewriter : Component
{
    [Authored] private Label? m_TextLine;
    [Authored] private bool m_PauseOnFullStopCharacters = true;
    [Authored] private List<LinePauseInfo> m_PauseCharacters = [];
    [Authored] private TypewriterStyleGroup m_StyleGroup;
    [Authored] private float CharactersPerSecond = 10;
    [Authored] private float WordsPerSecond = 2;
    [Authored] private float LinesPerSecond = 1;
    [Authored] private float FullTextDuration = 1;
    [Authored] private float FadeSpeed = 8;
    private TypewriterPauseTracking? Pause;
    private float[] alphas = new float[256];
    private int alphaIndex;
    private float maxVisibleChars;
    private float pauseLeft;
    private int markupIndex;
    private int markupOffsetPosition;
    private bool isWriting;
    private bool stop;

    /// <summary>Raised with the place in the text of each newly revealed character, in rising order, each at most once.</summary>
    public event Action<int>? OnCharacterChanged;

    /// <summary>What the text looks like when it is shown.</summary>
    public Color OriginalColor { get; set; } = Color.White;

    /// <summary>The characters that this write reveals. Those before them were there already.</summary>
    public Range TextRange { get; private set; }

    private float TypewriteDelta => Host.Time.Delta * m_StyleGroup switch
    {
        TypewriterStyleGroup.Word => WordsPerSecond,
        TypewriterStyleGroup.Line => LinesPerSecond,
        TypewriterStyleGroup.Everything => FullTextDuration,
        _ => CharactersPerSecond,
    };

    /// <summary>Ends when all is shown, at once after a cancel or <see cref="Stop"/>.</summary>
    public IEnumerator Write(DialogueLocalizedLine line, RoutineCancellationToken token = default)
    {
        if (m_TextLine is not { } text || text == null)
            yield break;

        Begin(text, line);
        try
        {
            while (!IsOver(text, token))
            {
                if (pauseLeft <= 0)
                    Reveal(text);
                else
                    pauseLeft -= Host.Time.Delta;
                Fade(text);
                yield return null;
            }
        }
        finally
        {
            isWriting = false;
            ShowAll(text);
        }
    }

    /// <summary>Shows the whole text at the next step.</summary>
    public void Stop() => stop = true;

    protected override void OnEnabled()
    {
        if (m_TextLine is { } text)
            text.LaidOut += ShowAgain;
    }

    protected override void OnDisabled()
    {
        if (m_TextLine is { } text)
            text.LaidOut -= ShowAgain;
    }

    private void Begin(Label text, DialogueLocalizedLine line)
    {
        isWriting = false;
        text.Settle();
        var layout = text.Layout;
        var first = line.WasAppendingLine ? StartOf(layout, line.AppendTextRange.Start.Value) : 0;
        TextRange = first..layout.CharacterCount;
        Pause ??= new(m_PauseOnFullStopCharacters, m_PauseCharacters);
        Pause.SetTextInfo(layout, line, reset: !line.WasAppendingLine);

        maxVisibleChars = alphaIndex = first;
        markupIndex = -1;
        markupOffsetPosition = first > 0 ? line.AppendTextRange.Start.Value : 0;
        (pauseLeft, stop) = (0, false);
        if (alphas.Length < layout.CharacterCount)
            Array.Resize(ref alphas, layout.CharacterCount);
        for (var i = 0; i < layout.CharacterCount; i++)
            alphas[i] = i < first ? 1 : 0;

        isWriting = true;
        text.Color = OriginalColor;
        Apply(text);
    }

    private bool IsOver(Label text, RoutineCancellationToken token) =>
        stop || text == null || token.IsCancellationRequested || alphaIndex >= text.Layout.CharacterCount;

    private void Reveal(Label text)
    {
        var layout = text.Layout;
        var step = TypewriteDelta;
        if (step <= 0 || maxVisibleChars >= layout.CharacterCount)
            return;
        Pause!.DidPauseMarkup(maxVisibleChars, step, out var next, out pauseLeft);
        next = Math.Min(next, layout.CharacterCount);
        Report(layout, (int)next);
        maxVisibleChars = next;
    }

    private void Report(TextLayout layout, int end)
    {
        for (var i = Math.Max((int)maxVisibleChars - 1, 0); i < end; i++)
        {
            var position = layout.Characters[i].Source - markupOffsetPosition;
            if (position <= markupIndex)
                continue;
            markupIndex = position;
            OnCharacterChanged?.Invoke(position);
        }
    }

    private void Fade(Label text)
    {
        var visible = Math.Min((int)maxVisibleChars, text.Layout.CharacterCount);
        for (var i = alphaIndex; i < visible; i++)
            alphas[i] = Math.Min(alphas[i] + Host.Time.Delta * FadeSpeed, 1);
        while (alphaIndex < visible && alphas[alphaIndex] >= 1)
            alphaIndex++;
        Apply(text);
    }

    private void ShowAll(Label text)
    {
        if (text == null)
            return;
        text.Color = OriginalColor;
        foreach (ref var quad in text.Layout.Alter())
            quad.Alpha = 1;
    }

    /// <summary>A new width, language or font gives the characters new places, but brings no text forward.</summary>
    private void ShowAgain(Label text)
    {
        if (isWriting)
            Apply(text);
    }

    private void Apply(Label text)
    {
        var quads = text.Layout.Alter();
        for (var i = 0; i < quads.Length; i++)
            quads[i].Alpha = i < alphas.Length ? alphas[i] : 0;
    }

    private static int StartOf(TextLayout layout, int position)
    {
        for (var i = layout.CharacterCount - 1; i >= 0; i--)
        {
            if (layout.Characters[i].Source == position)
                return i;
        }
        return 0;
    }
}
