/*
 * Takes a story line from its setup to the moment the story may go on. Run prepares the line,
 * opens the box, lets typing and voice run side by side, then pauses and calls back if reading on
 * is automatic. The cancellation source is shared by these steps: while it can be cancelled, a tap
 * ends them early, and after that a tap asks the presenter to go on. InterruptLine and Dismiss
 * cancel it too. OnCreated builds the source and the text boxes, so it has to come before the
 * other calls.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A story's text box. It takes each line through its text, its voice and a moment of rest; a tap first finishes that, then reads on.
/// The look comes from its text themes, of which one is shown at a time.
/// </summary>
public sealed partial class DialogueScriptPlaybackLineView : DialoguePlaybackBase, IDialogueLineView, IOnStoryRemembered
{
    private const float ButtonFade = 0.2f;
    private const float ControlsFade = 0.3f;

    [Authored] private CanvasGroup? m_UIContainer;
    [Authored] private RuntimeRenderTextureRawImageController? m_TachieScreen;
    [Authored] private CanvasGroup? m_GlobalCover;
    [Authored] private DialogueSubLineBase m_DefaultSubLine = null!;
    [Authored] private string m_DefaultSubLineName = "Default";
    [Authored] private Transform? m_SublineContent;
    [Authored] private Button? continueButton;
    [Authored] private Button? autoButton;
    [Authored] private float holdTime = 1;
    [Authored] private bool HideUIContainerOnAwake = true;
    [Authored] private bool ShowUIContainerAnimatedOnStartDialogue = true;
    private readonly List<StoryAttribute> sortedMarkups = [];
    private readonly BoolPlaybackValue overrideAutoAdvance = new(nameof(OverrideAutoAdvance), false);
    private readonly StringPlaybackValue textEffect = new(nameof(TextEffect), "");
    private RoutineCancellationTokenSource cancellation = null!;
    private int sortedMarkupIndex;
    /// <summary>
    /// Taps are dropped while this is true, from the start of Run until typing and voice have been
    /// started.
    /// </summary>
    private bool blockUserRequestAdvancement;
    private bool didInterrupt;
    private Routine? showUIRoutine;
    private Routine? dismissRoutine;
    private Routine? runLineRoutine;
    private Routine? presentLineRoutine;
    private Routine? voiceRoutine;

    /// <summary>Raised for each mark of the line when the typing reaches it, such as [e=smile].</summary>
    public event Action<StoryAttribute>? MarkupPresented;

    public event Action<DialogueLocalizedLine>? OnWriteLineToLog;

    public DialogueLocalizedLine? CurrentLine { get; private set; }

    /// <summary>The player's own switch for reading on without a tap.</summary>
    public bool AutoAdvance { get; private set; }

    /// <summary>Set by a script for the next line alone.</summary>
    public float? OverrideAutoTime { get; set; }
    public bool OverrideAutoAdvance { get => overrideAutoAdvance.Value; set => overrideAutoAdvance.Value = value; }
    public bool HideTextBoxOnDialogueComplete { get; set; }
    public RuntimeRenderTextureRawImageController? TachieScreen => m_TachieScreen;

    /// <summary>Below it lie the text boxes that a story brings along.</summary>
    public Transform? SublineContent => m_SublineContent;

    /// <summary>A tap would finish the line instead of leaving it.</summary>
    public bool IsPresenting => cancellation.CanCancel;

    /// <summary>All of the line can be read, though its voice may go on.</summary>
    public bool IsTextShown => CurrentLine is not null && presentLineRoutine is { IsRunning: false };

    /// <summary>
    /// A header in the story outranks the player's switch, even when it says false. The script's
    /// override and an appending line each turn it on regardless: header false, switch off and
    /// override on gives true.
    /// </summary>
    public bool IsCurrentlyAutoAdvancing =>
        (Presenter.Live()?.Headers?.TryGetBoolValue("AutoAdvance", out var headers) == true ? headers : AutoAdvance)
        || OverrideAutoAdvance || CurrentLine is { IsAppendingLine: true };

    /// <summary>
    /// An appending line has no pause at all, not even one set by a script; otherwise an
    /// OverrideAutoTime of 2.5 beats a holdTime of 1.
    /// </summary>
    public float CurrentHoldTime => CurrentLine is { IsAppendingLine: true } ? 0 : OverrideAutoTime ?? holdTime;

    private bool IsContinueBlocked => Presenter.Live()?.IsLineContinueBlocked() == true;

    private bool CanContinueAdvancement => !IsContinueBlocked && !blockUserRequestAdvancement && CurrentLine is { } line && IsMine(line);

    public override void DialogueStarted()
    {
        if (ShowUIContainerAnimatedOnStartDialogue)
            ShowUIContainerAnimated(true);
        SetDefaultSubLine(forceReset: true);
    }

    public override void OnStartPlayback() => CurrentSubLine.ResetView();

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished) =>
        this.StartRoutine(Run(line, onDialogueLineFinished), ref runLineRoutine);

    public override void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        if (line is null || IsContinueBlocked)
            return;
        CurrentLine = line;
        cancellation.Cancel();
        PresentAllMarkups();
        CurrentSubLine.Interrupt(line);
        // Run may still be on its way to the end of its pause; the flag makes it leave there
        // without its callback, because the callback is called below.
        didInterrupt = true;
        Presenter.Live()?.RequestVoiceLineComplete(this);
        onDialogueLineFinished?.Invoke();
    }

    /// <summary>Faces change with the words.</summary>
    public void OnLineRemembered(DialogueLocalizedLine line)
    {
        if (SetupCurrentLine(line))
            PresentAllMarkups();
        (CurrentLine, OverrideAutoTime) = (null, null);
    }

    public override void DismissLine(Action? onDismissalComplete) =>
        this.StartRoutine(Dismiss(onDismissalComplete), ref dismissRoutine);

    /// <summary>The player's tap.</summary>
    [Wired]
    public override void UserRequestedViewAdvancement()
    {
        if (!CanContinueAdvancement)
            return;
        // Cancelling makes Run skip its own report of the finished animation when the text is
        // still under way, so the report is made here.
        if (cancellation.CanCancel)
        {
            cancellation.Cancel();
            Presenter.Live()?.CompleteLineViewAnimation();
        }
        else
        {
            Presenter.Live()?.UserRequestedViewAdvancement();
        }
    }

    [Wired]
    public void ToggleAutoAdvance() => SetAutoAdvance(!AutoAdvance, notifyPresenter: true);

    public void SetAutoAdvance(bool autoAdvance, bool notifyPresenter)
    {
        AutoAdvance = autoAdvance;
        ShowAutoButton();
        if (notifyPresenter)
            Presenter.Live()?.OnAutoAdvanceChanged(autoAdvance);
        // Run looks at the switch once its pause is over, so a line that is already finished needs
        // this push to go on.
        if (autoAdvance && CanContinueAdvancement && cancellation.Canceled)
            UserRequestedViewAdvancement();
    }

    [Wired]
    public void UserRequestedViewAdvancementOnlyIfAutoAdvanceEnabledAndTextReachedEnd()
    {
        // Cancelled first, so that the request below leaves the line instead of only finishing it.
        cancellation.Cancel();
        if (IsCurrentlyAutoAdvancing && CanContinueAdvancement)
            UserRequestedViewAdvancement();
    }

    [Wired]
    public void UserRequestedSkip() => Presenter.Live()?.UserRequestedSkip();

    [Wired]
    public void UserRequestedVoiceLine()
    {
        if (CurrentLine is { Voice: { } voice } line && Presenter.Live()?.GetPlaybackView<AudioPlaybackController>() is { } audio)
            line.VoiceAudioUnit = audio.ReplayVoice(voice);
    }

    [Wired]
    public void UserRequestedRestartExistingScript(bool skipIfCurrentNotComplete)
    {
        if (!IsContinueBlocked)
            Presenter.Live()?.UserRequestedRestartExistingScript(skipIfCurrentNotComplete);
    }

    /// <summary>Called by the text box with the place in the line that the typing has reached.</summary>
    public void OnCharacterPositionChanged(int position)
    {
        // The typing can pass several marks in one step: with marks at 0, 5 and 12, position 6
        // raises the first two. The index moves on before the mark is raised, so none is raised
        // twice, and the line is checked again each time in case a listener has ended it.
        while (CurrentLine is not null && sortedMarkupIndex < sortedMarkups.Count && sortedMarkups[sortedMarkupIndex].Position <= position)
            MarkupPresented.Tell(sortedMarkups[sortedMarkupIndex++], "a mark in a story's line");
    }

    protected override void OnCreated()
    {
        cancellation = new(this);
        CreateSubLines();
        ShowAutoButton();
        if (HideUIContainerOnAwake)
            HideUIContainer();
    }

    protected override void OnInitialized()
    {
        var presenter = Presenter!;
        presenter.CreateReplayRecorderHandler(nameof(DialogueScriptPlaybackLineView), SceneObject, WriteSnapshot, ReadSnapshot);
        presenter.AddCommandHandler(new TextPlaybackCommandHandler(presenter.CreateCommandKey<TextCommandKey>()));
        if (presenter.Headers?.GetStringValue("TextBox", null) is { Length: > 0 } name && TryGetSubLineInstance(name, out var theme))
        {
            // The named box takes the default's place, field and name together, so that
            // DialogueStarted and the name Default lead to it as well.
            SetCurrentSubLine(theme, forceReset: false);
            (m_DefaultSubLine, m_DefaultSubLineName) = (theme, name);
        }
    }

    protected override void OnDialogueComplete()
    {
        if (HideTextBoxOnDialogueComplete)
            StartRoutine(SetActiveTextBox(false, 1));
    }

    protected override void OnPlaybackProcessStopped()
    {
        // Run is cut off wherever it stands, so the state it would have tidied is cleared here; a
        // tap block left on would drop later taps.
        StopAllRoutines();
        CurrentLine = null;
        if (IsConnected)
            blockUserRequestAdvancement = false;
    }

    private bool IsMine(DialogueLocalizedLine line) => line.CustomLineView == null || ReferenceEquals(line.CustomLineView, this);

    /// <summary>
    /// Returns false for a line that is to be skipped or shown by another view. CurrentLine then
    /// stays null, which also switches off taps and marks.
    /// </summary>
    private bool SetupCurrentLine(DialogueLocalizedLine line)
    {
        CurrentLine = null;
        if (line.SkipLine || !IsMine(line))
            return false;
        CurrentLine = line;
        sortedMarkupIndex = 0;
        sortedMarkups.Clear();
        // What an appended line is joined to was read before, and so were its marks; the typing counts from the new part on.
        var start = line.AppendTextRange.Start.Value;
        // With the new part starting at 20, a mark at 8 is dropped and one at 25 moves to 5.
        sortedMarkups.AddRange(line.Text.Attributes.Where(x => x.Position >= start).Select(x => x with { Position = x.Position - start }));
        // OnCharacterPositionChanged stops at the first mark beyond its position, so the order has
        // to be ascending.
        sortedMarkups.Sort(static (a, b) => a.Position.CompareTo(b.Position));
        OnWriteLineToLog?.Invoke(line);
        return true;
    }

    private IEnumerator Run(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        (didInterrupt, blockUserRequestAdvancement) = (false, true);
        var isAccepted = SetupCurrentLine(line);
        cancellation.Cancel();
        this.StopAndNullRoutine(ref presentLineRoutine);
        this.StopAndNullRoutine(ref voiceRoutine);
        if (!isAccepted)
        {
            // Another view shows it in this one's place.
            if (!IsMine(line))
                yield return CurrentSubLine.EndViewRoutine(null);
            blockUserRequestAdvancement = false;
            onDialogueLineFinished?.Invoke();
            yield break;
        }

        cancellation.Start();
        EnableContinueButton(false);
        yield return CurrentSubLine.BeginViewRoutine(null, cancellation.Token);
        // Cancelled while the box was opening: the whole text appears, and neither the typing nor
        // the wait for the voice starts.
        if (cancellation.Token.IsCancellationRequested)
        {
            CurrentSubLine.PresentLineImmediately(line);
        }
        else
        {
            // Both are started before either is awaited, so the step lasts as long as the longer
            // one: 2 seconds of typing and 5 of voice give 5.
            var text = this.StartRoutine(PresentLineCheck(line), ref presentLineRoutine);
            var voice = this.StartRoutine(VoiceCheck(line), ref voiceRoutine);
            yield return null;
            blockUserRequestAdvancement = false;
            yield return text;
            yield return voice;
        }

        blockUserRequestAdvancement = false;
        PresentAllMarkups();
        // Reported only when the line ran out by itself; a tap reports the animation and an
        // interruption reports the voice on their own.
        if (!cancellation.Token.IsCancellationRequested)
        {
            Presenter.Live()?.RequestVoiceLineComplete(this);
            Presenter.Live()?.CompleteLineViewAnimation();
        }
        Presenter.Live()?.PlaybackViewIsRequestingLineTextDone(this);
        EnableContinueButton(true);
        // After an interruption the player gets the whole pause again to finish the line.
        bool wasBlocked;
        // A block found after the pause makes automatic reading pause again in full once it lifts:
        // with a pause of 1 second and a block until second 3, the story goes on at about second
        // 4.
        do
        {
            if (CurrentHoldTime > 0)
                yield return Pause.Seconds(CurrentHoldTime);
            if (didInterrupt)
                yield break;
            wasBlocked = IsContinueBlocked;
            while (IsContinueBlocked)
                yield return null;
        }
        while (wasBlocked && IsCurrentlyAutoAdvancing);
        // From here on a tap leaves the line. The callback is only for reading on automatically;
        // otherwise the next tap moves the story through the presenter.
        cancellation.Cancel();
        if (IsCurrentlyAutoAdvancing)
            onDialogueLineFinished?.Invoke();
    }

    private IEnumerator PresentLineCheck(DialogueLocalizedLine line)
    {
        if (IsTextEffectDefault)
            yield return CurrentSubLine.PresentLine(line, cancellation.Token);
        else
            CurrentSubLine.PresentLineImmediately(line);
    }

    /// <summary>
    /// Only waits for the length of the voice and plays nothing; the token lets a tap end the wait
    /// early.
    /// </summary>
    private IEnumerator VoiceCheck(DialogueLocalizedLine line)
    {
        if (line.Voice is { } voice)
            yield return new RoutineAnimations.WaitForSeconds((float)voice.Length, cancellation.Token);
    }

    private IEnumerator Dismiss(Action? onDismissalComplete)
    {
        // Waits out a block before the line is let go, so the callback can come some frames late.
        while (IsContinueBlocked)
            yield return null;
        CurrentLine = null;
        // Cleared with the line, so that a pause set by a script does not carry over to the next
        // one.
        OverrideAutoTime = null;
        CurrentSubLine.Dismiss();
        cancellation.Cancel();
        onDismissalComplete?.Invoke();
    }

    /// <summary>When the player taps ahead, the face still changes to the line's last expression.</summary>
    private void PresentAllMarkups() => OnCharacterPositionChanged(int.MaxValue);

    private void EnableContinueButton(bool enable)
    {
        if (continueButton == null)
            return;
        continueButton.Interactable = enable;
        Tween.Alpha(continueButton.SceneObject.GetOrAddComponent<CanvasGroup>(), enable ? 1 : 0.5f, ButtonFade);
    }

    private void ShowAutoButton()
    {
        // The button is dimmed while automatic reading is on and at full strength when it is off.
        if (autoButton != null)
            autoButton.SceneObject.GetOrAddComponent<CanvasGroup>().Alpha = AutoAdvance ? 0.5f : 1;
    }
}
