/*
 * Links a component to one presenter and gives it a default answer to the story's calls, so that a
 * subclass overrides only what it takes part in. Connect stores the presenter before it calls
 * OnInitialized, and Disconnect clears it only after OnDisconnected, so both can still use it.
 * RunLine, InterruptLine and DismissLine receive a callback for which the runner waits; here it is
 * invoked at once. An override must invoke it too, or call the base, when its own work is done.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The base of all components that take part in a story. By itself it shows nothing and answers at once.</summary>
public abstract class DialoguePlaybackBase : Component, IDialoguePlaybackBase
{
    /// <summary>None while not connected.</summary>
    public DialogueScriptPresenterBase? Presenter { get; private set; }

    public bool IsConnected => Presenter != null;
    protected StoryEventResources Resources => Connected.Resources;
    protected StoryPresets StoryPresets => Resources.StoryPresets;

    /// <summary>
    /// Resources and StoryPresets come through here, so reading them before Connect or after
    /// Disconnect throws instead of giving null.
    /// </summary>
    private DialogueScriptPresenterBase Connected =>
        Presenter.Live() ?? throw new InvalidOperationException($"{this} belongs to no story: connect it to a presenter first.");

    public virtual bool Connect(IDialogueScriptPresenter root)
    {
        // A root of another type leaves null here: OnInitialized is then skipped, and the false
        // result keeps the runner from listing the component.
        Presenter = root as DialogueScriptPresenterBase;
        if (IsConnected)
            OnInitialized();
        return IsConnected;
    }

    public virtual void Disconnect(IDialogueScriptPresenter root)
    {
        // Without this check a second Disconnect would run the subclass's cleanup twice.
        if (IsConnected)
            OnDisconnected();
        Presenter = null;
    }

    public void AwakenDialogue() => OnDialogueAwake();

    public void StopPlaybackProcess() => OnPlaybackProcessStopped();

    public virtual void DialogueStarted() { }
    public virtual void NodeStarted(string nodeName) { }
    public virtual void NodeCompleted(string nodeName) { }
    public virtual void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished) => onDialogueLineFinished?.Invoke();
    public virtual void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished) => onDialogueLineFinished?.Invoke();
    public virtual void DismissLine(Action? onDismissalComplete) => onDismissalComplete?.Invoke();
    /// <summary>
    /// Unlike the calls for lines, this leaves its callback alone: an answer here would choose in
    /// the reader's place.
    /// </summary>
    public virtual void RunOptions(DialogueOptionPlaybackState options, Action<int> onOptionSelected) { }
    public virtual void OnLineContinuedAfterDismiss() { }
    public virtual void DialogueComplete() => OnDialogueComplete();
    public virtual void UserRequestedViewAdvancement() { }
    public virtual void OnVoiceLineCompleted() { }
    public virtual void OnStartPlayback() { }
    public virtual void OnPlaybackLineTextDone() { }

    /// <summary>Connected: the place to add command handlers and to join the recorder.</summary>
    protected virtual void OnInitialized() { }
    protected virtual void OnDisconnected() { }
    protected virtual void OnDialogueComplete() { }
    protected virtual void OnDialogueAwake() { }
    protected virtual void OnPlaybackProcessStopped() => StopAllRoutines();

    /// <summary>The runner notices in the next frame: the whole screen, or the game, may be closing.</summary>
    protected override void OnDestroyed()
    {
        if (Presenter.Live() is { } presenter)
            Disconnect(presenter);
        // Needed when the presenter went first: Disconnect is then skipped, and OnDisconnected
        // with it.
        Presenter = null;
    }

    /// <summary>
    /// Without a live presenter these messages are dropped, so unlike Resources they can be used at
    /// any time.
    /// </summary>
    protected void Log(string message) => Presenter.Live()?.Log(message);
    protected void LogWarning(string message) => Presenter.Live()?.LogWarning(message);
    protected void LogError(string message) => Presenter.Live()?.LogError(message);
    protected void Log(string tag, string message) => Presenter.Live()?.Log(tag, message);
    protected void LogWarning(string tag, string message) => Presenter.Live()?.LogWarning(tag, message);
    protected void LogError(string tag, string message) => Presenter.Live()?.LogError(tag, message);
}
