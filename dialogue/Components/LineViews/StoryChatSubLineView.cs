/*
 * Fills in the steps of DialogueSubLineBase for a speech box whose visibility is the alpha of its
 * content group, with the line's own group kept in step. A line goes through OnRunLine, which sets
 * the voice button, then SetLocalizedLine, which shows the speaker, then OnPresentLine, which
 * types the text and shows the arrow last. Typing progress and button presses are passed on to the
 * controller. The fades of the name and the voice button run beside the line in routines of their
 * own, so the text never waits for them.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The speech box: a panel with the speaker's name, the typed line, an arrow once it is written out, and a button that plays the voice again.
/// </summary>
public sealed class StoryChatSubLineView : DialogueSubLineBase
{
    /// <summary>
    /// Above 0, so OnRunLine fades the voice button, while OnCreated passes 0 and sets it at once.
    /// </summary>
    private const float VoiceButtonTime = 0.2f;

    [Authored] private bool m_UseFadeEffect = true;
    [Authored] private float m_FadeInTime = 0.25f;
    [Authored] private float m_FadeOutTime = 0.05f;
    [Authored] private CanvasGroup m_ContentCanvasGroup = null!;
    [Authored] private Label? m_NameText;
    [Authored] private CanvasGroup? m_NameCanvasGroup;
    [Authored] private CanvasGroup? m_ContinueArrowIndicator;
    [Authored] private Label? m_DebugLineId;
    [Authored] private CanvasGroup? m_PlayVoiceGroup;
    [Authored] private bool enableReplayVoice;
    [Authored] private StorySpeakerDisplay? m_Speaker;
    private LineTypewriter? lineTextEffect;
    private Routine? voiceButtonRoutine;
    private Routine? nameFadeRoutine;

    public bool UseFadeEffect { get => m_UseFadeEffect; set => m_UseFadeEffect = value; }
    public float FadeInTime { get => m_FadeInTime; set => m_FadeInTime = value; }
    public float FadeOutTime { get => m_FadeOutTime; set => m_FadeOutTime = value; }
    public CanvasGroup ContentCanvasGroup { get => m_ContentCanvasGroup; set => m_ContentCanvasGroup = value; }
    public bool EnableReplayVoice { get => enableReplayVoice; set => enableReplayVoice = value; }
    public override Label? NameText => m_NameText;
    public override CanvasGroup? NameCanvasGroup => m_NameCanvasGroup;
    /// <summary>
    /// Halfway through a fade, at an alpha of 0.5 say, the box is neither hidden nor visible.
    /// </summary>
    public override bool IsViewHidden => m_ContentCanvasGroup.Alpha <= 0;
    public override bool IsViewVisible => m_ContentCanvasGroup.Alpha >= 1;

    public void SetEnableCanvasGroupInteraction(bool enable)
    {
        m_ContentCanvasGroup.Interactable = m_ContentCanvasGroup.BlocksRaycasts = enable;
        if (LineCanvasGroup is { } line)
            line.Interactable = line.BlocksRaycasts = enable;
    }

    public void EnableCanvasGroupInteraction() => SetEnableCanvasGroupInteraction(true);

    public void DisableCanvasGroupInteraction() => SetEnableCanvasGroupInteraction(false);

    /// <summary>
    /// Also the target of the tweens below, so each step of a fade moves the content and the line
    /// together.
    /// </summary>
    public void SetCanvasGroupAlpha(float alpha)
    {
        m_ContentCanvasGroup.Alpha = alpha;
        if (LineCanvasGroup is { } line)
            line.Alpha = alpha;
    }

    public void ShowCanvasGroupAlpha()
    {
        SetCanvasGroupAlpha(1);
        EnableCanvasGroupInteraction();
    }

    public void HideCanvasGroupAlpha()
    {
        SetCanvasGroupAlpha(0);
        DisableCanvasGroupInteraction();
    }

    public void SetActiveVoiceLineButton(bool enable, float seconds)
    {
        if (m_PlayVoiceGroup is not { } group)
            return;
        if (seconds > 0)
        {
            this.StartRoutine(FadeVoiceButton(group, enable, seconds), ref voiceButtonRoutine);
            return;
        }
        // A fade that is still running would overwrite the alpha set here in its next steps, so it
        // is stopped first.
        this.StopAndNullRoutine(ref voiceButtonRoutine);
        group.Alpha = enable ? 1 : 0;
        group.Interactable = group.BlocksRaycasts = enable;
    }

    /// <summary>
    /// These three pass a press on to the line view; in a box without a controller they do nothing.
    /// </summary>
    [Wired]
    public void UserRequestedViewAdvancement() => Controller?.UserRequestedViewAdvancement();

    [Wired]
    public void UserRequestedVoiceLine() => Controller?.UserRequestedVoiceLine();

    [Wired]
    public void UserRequestedRestartExistingScript() => Controller?.UserRequestedRestartExistingScript(true);

    protected override void OnCreated()
    {
        base.OnCreated();
        if (LineText is { } line)
            line.Text = "";
        if (m_DebugLineId is { } id)
            id.Text = "";
        // Kept in a field so that OnDestroyed unsubscribes from the same typewriter, even if a new
        // search would find another.
        lineTextEffect = FindTypewriter();
        if (lineTextEffect is not null)
            lineTextEffect.OnCharacterChanged += SubLineCharacterChanged;
        ShowArrow(false);
        SetActiveVoiceLineButton(false, 0);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (lineTextEffect is not null)
            lineTextEffect.OnCharacterChanged -= SubLineCharacterChanged;
    }

    protected override void SetLocalizedLine(DialogueLocalizedLine line)
    {
        m_Speaker?.Show(line.NameTag);
        base.SetLocalizedLine(line);
    }

    protected override void OnBeginImmediately()
    {
        EnableCanvasGroupInteraction();
        ShowCanvasGroupAlpha();
    }

    protected override void OnEndImmediately()
    {
        // The base releases whoever waits for a transition; an override that left this call out
        // would keep them waiting.
        base.OnEndImmediately();
        HideCanvasGroupAlpha();
    }

    protected override IEnumerator OnBeginView(SubLineContextBase? context, RoutineCancellationToken token)
    {
        // An empty box would only cover the picture. It comes with the first line.
        if (context is null && Controller is { CurrentLine: null })
            yield break;
        if (DurationScale == 0 || token.IsCancellationRequested)
        {
            ShowCanvasGroupAlpha();
            ClearAllText();
        }
        else if (m_UseFadeEffect)
        {
            // Hiding first makes the tween start from 0 and blocks input during the fade. The old
            // text is cleared while nothing can be seen, and ShowCanvasGroupAlpha gives input back
            // at the end.
            HideCanvasGroupAlpha();
            ClearAllText();
            yield return RoutineAnimations.LinearTween(SetCanvasGroupAlpha, m_ContentCanvasGroup.Alpha, 1, m_FadeInTime);
            ShowCanvasGroupAlpha();
        }
    }

    protected override IEnumerator OnPresentLine(RoutineCancellationToken token)
    {
        ShowArrow(false);
        EnableCanvasGroupInteraction();
        LineText?.SceneObject.SetActive(true);
        // Started but not awaited, so the name fades in while the line is already being typed. It
        // begins at the group's present alpha, and a box with an empty name skips it.
        if (m_NameText is { Text.Length: > 0 } && m_NameCanvasGroup is { } name)
            this.StartRoutine(RoutineAnimations.LinearTween(x => name.Alpha = x, name.Alpha, 1, m_FadeInTime, token: token), ref nameFadeRoutine);
        // Reached by a box that OnBeginView left hidden because there was no line yet: it has
        // begun, but it only appears now. The tween goes on from the present alpha, so a
        // half-shown box doesn't flash.
        if (m_ContentCanvasGroup.Alpha < 1)
        {
            Engine.Log.Info($"Present line {Name} had to tween alpha");
            yield return RoutineAnimations.LinearTween(SetCanvasGroupAlpha, m_ContentCanvasGroup.Alpha, 1, m_FadeInTime, token: token);
        }

        // CurrentLine was set by SetLocalizedLine just before. The typewriter also brings back the
        // label's colour, which PresentLine had made transparent.
        if (lineTextEffect is { } typewriter && CurrentLine is { } line)
            yield return typewriter.Write(line, token);
        // Comes after the typing, so the arrow never invites the reader on too early. It stays
        // hidden for an appending line, and also without a controller or a current line.
        ShowArrow(Controller?.CurrentLine is { IsAppendingLine: false });
    }

    protected override IEnumerator OnEndView(SubLineContextBase? context, RoutineCancellationToken token)
    {
        // A scale of 0 or a cancel hides the box at once, and a box that is already invisible
        // skips the tween. Otherwise the time is scaled: 0.05 seconds at a scale of 2 take 0.1.
        if (DurationScale == 0 || token.IsCancellationRequested)
            HideCanvasGroupAlpha();
        else if (m_ContentCanvasGroup.Alpha > 0)
            yield return RoutineAnimations.LinearTween(SetCanvasGroupAlpha, m_ContentCanvasGroup.Alpha, 0, m_FadeOutTime * DurationScale, token: token);
        // The name has a group of its own that the tween above doesn't touch. The texts are
        // cleared last, so they don't vanish from a box that is still fading.
        if (m_NameCanvasGroup is { } name)
            name.Alpha = 0;
        ShowArrow(false);
        ClearAllText();
    }

    protected override void OnDismissed() => DisableCanvasGroupInteraction();

    protected override void OnInterrupt()
    {
        // Ends the routines that run on this box, such as the name's fade, so that none of them
        // changes what is shown next.
        StopAllRoutines();
        // A line marked to be skipped is not shown: the routines are stopped and the box is left
        // as it is.
        if (CurrentLine is not { SkipLine: false } line)
            return;
        PresentLineImmediately(line);
        EnableCanvasGroupInteraction();
    }

    protected override void OnRunLine()
    {
        // Asks the controller for the line, because the box's own CurrentLine is only replaced
        // after this call. A line without a voice fades the button out.
        if (enableReplayVoice && Controller?.CurrentLine is { SkipLine: false } line)
            SetActiveVoiceLineButton(line.Voice is not null, VoiceButtonTime);
    }

    protected override void OnResetView()
    {
        HideCanvasGroupAlpha();
        ClearLine();
        ShowArrow(false);
        if (m_NameCanvasGroup is { } name)
            name.Alpha = 0;
    }

    private static IEnumerator FadeVoiceButton(CanvasGroup group, bool enable, float seconds)
    {
        // Going out, the button stops taking clicks before it fades; coming in, it takes them only
        // once it is fully shown. A half-visible button can't be pressed either way.
        if (!enable)
            group.Interactable = group.BlocksRaycasts = false;
        yield return RoutineAnimations.LinearTween(x => group.Alpha = x, group.Alpha, enable ? 1 : 0, seconds);
        if (enable)
            group.Interactable = group.BlocksRaycasts = true;
    }

    private void ShowArrow(bool show)
    {
        if (m_ContinueArrowIndicator is { } arrow)
            arrow.Alpha = show ? 1 : 0;
    }
}
