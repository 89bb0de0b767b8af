/*
 * Fills in the steps of DialogueSubLineBase for a full-stage card, whose visibility is the alpha
 * of its backing. The backing fades in, the text is then typed or faded in over it, and both fade
 * out together at the end. Each of these three steps can be handed to an authored component, which
 * then does all of it. The lengths are authored in seconds, can be changed from a script through
 * SetPropertyString, and are multiplied by DurationScale where the card runs its own tween.
 */
using System.Collections;
using System.Text.Json;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A title card: a backing that covers the stage, and a text upon it.</summary>
public sealed class DialogueTextTitle : DialogueSubLineBase
{
    /// <summary>
    /// In seconds, and itself allowed: Read takes 60 but refuses 60.5.
    /// </summary>
    private const float LongestDuration = 60;

    [Authored] private CanvasGroup m_Backing = null!;
    [Authored] private float m_BeginDuration = 1;
    [Authored] private float m_TextLineDuration = 3;
    [Authored] private float m_EndDuration = 1;
    /// <summary>
    /// Each of these three takes over its step only if it implements the matching interface. An
    /// empty field or another kind of component leaves the card's own way in place.
    /// </summary>
    [Authored] private Component? m_BeginViewReciever;
    [Authored] private Component? m_TextLinePresenterReciever;
    [Authored] private Component? m_EndViewReceiver;

    public CanvasGroup Backing => m_Backing;
    public float BeginDuration { get => m_BeginDuration; set => m_BeginDuration = value; }
    public float TextLineDuration { get => m_TextLineDuration; set => m_TextLineDuration = value; }
    public float EndDuration { get => m_EndDuration; set => m_EndDuration = value; }

    public override bool IsViewHidden => m_Backing.Alpha <= 0;
    public override bool IsViewVisible => m_Backing.Alpha >= 1;

    public void LineTextTweenAlpha(float t)
    {
        if (LineText is not { } text || text == null)
            return;
        text.SceneObject.SetActive(true);
        // Scales the authored alpha instead of replacing it: with an original alpha of 0.8, a t of
        // 0.5 gives 0.4, and 1 gives back 0.8.
        text.Color = OriginalColor.WithAlpha(OriginalColor.A * t);
    }

    /// <summary>
    /// Sets the card's times from a script: a JSON object with <c>m_BeginDuration</c>, <c>m_TextLineDuration</c> or <c>m_EndDuration</c>, in seconds.
    /// </summary>
    [Wired]
    public void SetPropertyString(string json)
    {
        try
        {
            // Text that isn't valid JSON throws here, before a time has changed, so all three keep
            // their values. A JSON null counts as an empty object.
            var values = JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(json) ?? [];
            // Each time is read on its own. With 2 for the beginning and 90 for the end, the
            // beginning becomes 2, the end keeps its value and an error is logged.
            m_BeginDuration = Read(values, nameof(m_BeginDuration), m_BeginDuration);
            m_TextLineDuration = Read(values, nameof(m_TextLineDuration), m_TextLineDuration);
            m_EndDuration = Read(values, nameof(m_EndDuration), m_EndDuration);
            foreach (var name in values.Keys.Except([nameof(m_BeginDuration), nameof(m_TextLineDuration), nameof(m_EndDuration)]))
                Engine.Log.Warning($"The title card '{Key}' has no '{name}' to set; it has m_BeginDuration, m_TextLineDuration and m_EndDuration.");
        }
        catch (JsonException e)
        {
            Engine.Log.Error($"The title card '{Key}' can't read its times: {e.Message}");
        }
    }

    protected override void OnBeginImmediately()
    {
        ClearLine();
        m_Backing.Alpha = 1;
    }

    protected override void OnEndImmediately()
    {
        base.OnEndImmediately();
        ClearLine();
        m_Backing.Alpha = 0;
    }

    protected override IEnumerator OnBeginView(SubLineContextBase? context, RoutineCancellationToken token)
    {
        // The receiver replaces the whole step, including the clearing and the backing's alpha, so
        // it has to bring the backing in itself.
        if (m_BeginViewReciever is ISubLineBeginViewReciever receiver)
        {
            yield return receiver.OnBeginView(token);
            yield break;
        }
        // The old text is emptied and made transparent before the backing appears, so it can't
        // show through on the new card.
        ClearLine();
        m_Backing.Alpha = 0;
        LineTextTweenAlpha(0);
        yield return RoutineAnimations.LinearTween(x => m_Backing.Alpha = x, 0, 1, m_BeginDuration * DurationScale, token: token);
    }

    protected override IEnumerator OnPresentLine(RoutineCancellationToken token)
    {
        // The receiver comes first, then a typewriter that is enabled, which BeginViewRoutine may
        // have changed, and last a plain fade of the text. Only the fade uses m_TextLineDuration.
        if (m_TextLinePresenterReciever is ISubLinePresenterReceiver receiver)
            yield return receiver.OnPresentLine(token);
        else if (GetComponent<LineTypewriter>() is { Enabled: true } typewriter && Controller?.CurrentLine is { } line)
            yield return typewriter.Write(line, token);
        else
            yield return RoutineAnimations.LinearTween(x => LineTextTweenAlpha(Math.Min(x, 1)), 0, 1, m_TextLineDuration * DurationScale, token: token);
    }

    protected override IEnumerator OnEndView(SubLineContextBase? context, RoutineCancellationToken token)
    {
        if (m_EndViewReceiver is ISubLineEndViewReciever receiver)
        {
            yield return receiver.OnEndView(token);
            yield break;
        }
        if (DurationScale > 0 && !token.IsCancellationRequested)
            yield return RoutineAnimations.LinearTween(FadeOut, 1, 0, m_EndDuration * DurationScale, token: token);
        // Needed even after the tween: a scale of 0 or a cancel skips it, and this makes sure the
        // backing ends at 0, which is what IsViewHidden tests.
        FadeOut(0);
        ClearLine();
    }

    protected override void OnResetView() => ClearLine();

    /// <summary>
    /// The base requires these three, but the card adds nothing to them: Dismiss only clears the
    /// presenting flag, and Interrupt only stores the line.
    /// </summary>
    protected override void OnDismissed() { }

    protected override void OnInterrupt() { }

    protected override void OnRunLine() { }

    /// <summary>The stage shows through before the text is gone.</summary>
    private void FadeOut(float t)
    {
        t = Math.Clamp(t, 0, 1);
        // The backing starts the fade at 0.75, not 1, while the text starts at its full alpha. At
        // a t of 0.5 the backing is at 0.375 and the text at half its own alpha.
        m_Backing.Alpha = 0.75f * t;
        LineTextTweenAlpha(t);
    }

    private float Read(Dictionary<string, JsonElement> values, string name, float otherwise)
    {
        if (!values.TryGetValue(name, out var value))
            return otherwise;
        // The kind is tested first because TryGetSingle throws on a value that isn't a number,
        // such as the string "2". A refused value is logged and the present time stays.
        if (value.ValueKind == JsonValueKind.Number && value.TryGetSingle(out var seconds) && seconds is >= 0 and <= LongestDuration)
            return seconds;
        Engine.Log.Error($"The title card '{Key}' can't take {value} for '{name}': seconds from 0 to {LongestDuration} are expected.");
        return otherwise;
    }
}
