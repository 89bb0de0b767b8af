using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the characters after which the typing rests: a lone one within the text, never a run such as "..." or the last one.</summary>
public sealed class TypewriterPauseTracking(bool pauseOnFullStop, IReadOnlyList<LinePauseInfo> pauseCharacters)
{
    private TextLayout? layout;
    private IReadOnlyList<int> dontPausePositions = [];
    private int lastPausedCharacterIndex = -1;
    private int lastPauseCharacterEnd;

    public void SetTextInfo(TextLayout layout, DialogueLocalizedLine line, bool reset)
    {
        this.layout = layout;
        dontPausePositions = line.DontPauseCharactersPositions ?? [];
        if (reset)
            lastPausedCharacterIndex = -1;

        lastPauseCharacterEnd = layout.CharacterCount;
        for (var i = layout.CharacterCount - 1; pauseOnFullStop && i >= 0; i--)
        {
            if (PauseAt(i) is null)
                continue;
            lastPauseCharacterEnd = i;
            break;
        }
    }

    /// <summary>Whether a rest begins among the characters that this step reveals; if so, the step ends right behind it.</summary>
    public bool DidPauseMarkup(float revealed, float step, out float next, out float duration)
    {
        (next, duration) = (revealed + step, 0);
        var first = (int)MathF.Floor(revealed) - 1;
        if (layout is null || first < 0)
            return false;
        for (var i = first; i < Math.Min((int)(revealed + step), layout.CharacterCount); i++)
        {
            if (i != lastPausedCharacterIndex && RestsAfter(i))
            {
                lastPausedCharacterIndex = i;
                (next, duration) = (i + 1, PauseAt(i) ?? 0);
                return true;
            }
            lastPausedCharacterIndex = i;
        }
        return false;
    }

    private bool RestsAfter(int index) =>
        pauseOnFullStop && index + 1 < lastPauseCharacterEnd
        && PauseAt(index) is not null && (index == 0 || PauseAt(index - 1) is null) && PauseAt(index + 1) is null;

    private float? PauseAt(int index)
    {
        ref readonly var character = ref layout!.Characters[index];
        for (var i = 0; i < pauseCharacters.Count; i++)
        {
            if (Contains(pauseCharacters[i].Characters, character.Code))
                return IsExempt(character.Source) ? null : pauseCharacters[i].Duration;
        }
        return null;
    }

    private bool IsExempt(int position)
    {
        for (var i = 0; i < dontPausePositions.Count; i++)
        {
            if (dontPausePositions[i] == position)
                return true;
        }
        return false;
    }

    private static bool Contains(string characters, int code)
    {
        foreach (var rune in characters.EnumerateRunes())
        {
            if (rune.Value == code)
                return true;
        }
        return false;
    }
}
