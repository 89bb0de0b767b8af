/*
 * Keeps one text box's line, state and running transition, and leaves the look of each step to the
 * abstract methods that a subclass fills in. BeginView and EndView start routines that store the
 * context, run the subclass's steps and then release whoever awaits
 * WaitForTransitionCompleteAsync. PresentLine fills the labels with the text still invisible and
 * hands over to OnPresentLine; the methods ending in Immediately reach the end state without a
 * routine. DurationScale is read from Context, so the context has to be stored before a step asks
 * for its time.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A text box of the line view: a speech box, a title card, a bubble. This base keeps the line and the order of things;
/// each kind decides how it comes, shows its text and goes. Its object's name is the one that scripts use.
/// </summary>
public abstract class DialogueSubLineBase : Component
{
    [Authored] private Label? m_LineText;
    [Authored] private CanvasGroup? m_LineCanvasGroup;
    /// <summary>
    /// Exists only while someone waits: WaitForTransitionCompleteAsync creates it on demand, and
    /// NotifyTransitionCompleted takes it away.
    /// </summary>
    private FrameTaskSource<bool>? transitionCompleted;
    private Routine? transition;
    private Color? originalColor;
    /// <summary>
    /// Stays set after the text is out, so PresentLine does nothing more until Dismiss,
    /// PresentLineImmediately, a reset, or an immediate begin or end clears it.
    /// </summary>
    private bool isPresentingLine;

    public string Key => SceneObject.Name;
    public bool Began { get; private set; }
    public SubLineContextBase? Context { get; set; }
    public DialogueLocalizedLine? CurrentLine { get; set; }
    public float DurationScale => SubLineContextBase.GetSpeedOrDefault(Context);
    public virtual Label? LineText => m_LineText;
    public virtual CanvasGroup? LineCanvasGroup => m_LineCanvasGroup;
    public virtual Label? NameText => null;
    public virtual CanvasGroup? NameCanvasGroup => null;

    public abstract bool IsViewHidden { get; }
    public abstract bool IsViewVisible { get; }

    protected DialogueScriptPlaybackLineView? Controller { get; private set; }

    public void InitializeController(DialogueScriptPlaybackLineView? lineView) => Controller = lineView;

    public Routine BeginView(SubLineContextBase? context) => StartTransition(BeginViewRoutine(context));

    public Routine EndView(SubLineContextBase? context) => StartTransition(EndViewRoutine(context));

    public IEnumerator BeginViewRoutine(SubLineContextBase? context, RoutineCancellationToken token = default)
    {
        if (Began && context is not { Forced: true })
            yield break;

        (Began, Context) = (true, context);
        // No text effect switches the typewriter off and the default effect switches it on; with
        // another setting it stays as it was.
        if (FindTypewriter() is { } typewriter && Controller is { } view && (view.IsTextEffectNone || view.IsTextEffectDefault))
            typewriter.Enabled = !view.IsTextEffectNone;
        // The scale already comes from the context stored above. At 0 the box jumps to its begun
        // state and no step of the subclass is awaited.
        if (DurationScale == 0 || token.IsCancellationRequested)
        {
            isPresentingLine = false;
            OnBeginImmediately();
        }
        else
        {
            yield return OnBeginView(context, token);
        }
        NotifyTransitionCompleted();
    }

    public IEnumerator EndViewRoutine(SubLineContextBase? context, RoutineCancellationToken token = default)
    {
        // An end is skipped only for a box that has not begun and can't be seen, so one that is
        // visible without a begin still goes away.
        if (!Began && IsViewHidden && context is not { Forced: true })
            yield break;

        (Began, Context) = (false, context);
        yield return OnEndView(context, token);
        NotifyTransitionCompleted();
        if (context is { Reset: true })
            ResetView();
    }

    public Task WaitForTransitionCompleteAsync() =>
        transition is { IsRunning: true } ? (transitionCompleted ??= new()).Task : Task.CompletedTask;

    public void NotifyTransitionCompleted()
    {
        // The field is emptied before the result is set, so code that resumes and waits again gets
        // a new source, not the finished one.
        var waiting = transitionCompleted;
        transitionCompleted = null;
        waiting?.TrySetResult(true);
    }

    public IEnumerator PresentLine(DialogueLocalizedLine line, RoutineCancellationToken token = default)
    {
        if (isPresentingLine)
            yield break;

        // Runs before the new text is set, so CurrentLine may still be the earlier line inside
        // OnRunLine.
        OnRunLine();
        if (FindTypewriter() is { } typewriter)
            typewriter.OriginalColor = OriginalColor;
        SetLocalizedLine(line);
        // The component that presents the line shows it.
        if (LineText is { } text)
            text.Color = OriginalColor.WithAlpha(0);
        isPresentingLine = true;
        yield return OnPresentLine(token);
    }

    public void PresentLineImmediately(DialogueLocalizedLine line)
    {
        SetLocalizedLine(line);
        if (LineText is { } text)
            text.Color = OriginalColor;
        isPresentingLine = false;
    }

    public void BeginImmediately()
    {
        (isPresentingLine, Began) = (false, true);
        OnBeginImmediately();
    }

    public void EndImmediately()
    {
        (isPresentingLine, Began) = (false, false);
        ClearAllText();
        OnEndImmediately();
    }

    public void Dismiss()
    {
        isPresentingLine = false;
        OnDismissed();
    }

    public void Interrupt(DialogueLocalizedLine line)
    {
        // Stored first, because OnInterrupt may present this very line, as the speech box does.
        CurrentLine = line;
        OnInterrupt();
    }

    public void ResetView()
    {
        // A stopped routine no longer reaches its own notification, so waiters are released here.
        // Context is cleared after OnResetView, which can still read it.
        NotifyTransitionCompleted();
        transition?.Stop();
        transition = null;
        OnResetView();
        Context = null;
        (isPresentingLine, Began) = (false, false);
    }

    public void ClearLine()
    {
        if (LineText is { } text)
            text.Text = "";
        FindTypewriter()?.Stop();
    }

    public void ClearName()
    {
        if (NameText is { } name)
            name.Text = "";
    }

    public virtual void ClearAllText()
    {
        ClearLine();
        ClearName();
    }

    public LineTypewriter? FindTypewriter() => GetComponent<LineTypewriter>() ?? LineText?.GetComponent<LineTypewriter>();

    public void SubLineCharacterChanged(int characterIndex) => Controller?.OnCharacterPositionChanged(characterIndex);

    protected virtual void OnEndImmediately() => NotifyTransitionCompleted();

    protected abstract IEnumerator OnBeginView(SubLineContextBase? context, RoutineCancellationToken token);

    protected abstract void OnBeginImmediately();

    protected abstract IEnumerator OnEndView(SubLineContextBase? context, RoutineCancellationToken token);

    protected abstract void OnDismissed();

    protected abstract void OnInterrupt();

    protected abstract IEnumerator OnPresentLine(RoutineCancellationToken token);

    protected abstract void OnRunLine();

    protected abstract void OnResetView();

    protected override void OnCreated() => originalColor = LineText?.Color;

    /// <summary>
    /// A destroyed box finishes no transition; without this, code that waits for one would hang.
    /// </summary>
    protected override void OnDestroyed() => NotifyTransitionCompleted();

    /// <summary>Shows the whole text, with the speaker's name.</summary>
    protected virtual void SetLocalizedLine(DialogueLocalizedLine line)
    {
        CurrentLine = line;
        // The name's group follows the result: 1 when a name was written, 0 when the line has none
        // to show.
        var hasName = line.TrySetVisibleActorNameToText(NameText);
        if (NameCanvasGroup is { } group)
            group.Alpha = hasName ? 1 : 0;
        line.ApplyLineToText(LineText);
    }

    /// <summary>
    /// Remembered once, because PresentLine sets the label's alpha to 0 and a later reading would
    /// give the transparent colour. White is used when there is no label.
    /// </summary>
    protected Color OriginalColor => originalColor ??= LineText?.Color ?? Color.White;

    /// <summary>Starts a transition. The one before it ends here, so that code that waited for it goes on.</summary>
    private Routine StartTransition(IEnumerator steps)
    {
        NotifyTransitionCompleted();
        // An active line view runs the routine; without one the box runs it itself. Begin and end
        // share one field, so a new transition replaces the old.
        Component runsOn = Controller is { IsActiveAndEnabled: true } view ? view : this;
        return runsOn.StartRoutine(steps, ref transition);
    }
}
