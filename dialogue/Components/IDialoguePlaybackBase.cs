namespace Nightlore;

/// <summary>
/// Takes part in playing a story. The runner calls all connected and active components, and goes on when each has answered:
/// every RunLine, InterruptLine and DismissLine calls back exactly once.
/// </summary>
public interface IDialoguePlaybackBase
{
    bool IsActiveAndEnabled { get; }
    bool IsConnected { get; }

    /// <summary>False refuses.</summary>
    bool Connect(IDialogueScriptPresenter root);

    /// <summary>All components of the screen are connected.</summary>
    void AwakenDialogue();
    void DialogueStarted();
    void NodeStarted(string nodeName);
    void NodeCompleted(string nodeName);
    void DismissLine(Action? onDismissalComplete);

    /// <summary>The player doesn't wait: finish the line at once.</summary>
    void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished);
    void OnLineContinuedAfterDismiss();

    /// <summary>Another component asks for the line's whole text.</summary>
    void OnPlaybackLineTextDone();

    /// <summary>Called when the story is replayed from an earlier line.</summary>
    void OnStartPlayback();
    void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished);
    void OnVoiceLineCompleted();

    /// <summary>One of all calls back, with the <see cref="DialogueOptionPlayback.DialogueOptionID"/> of what was chosen.</summary>
    void RunOptions(DialogueOptionPlaybackState options, Action<int> onOptionSelected);
    void DialogueComplete();
    void Disconnect(IDialogueScriptPresenter root);
    void StopPlaybackProcess();
}

/// <summary>Gets a line before it is shown, and before other components change it.</summary>
public interface IOnBeforeModifyLocalizedDialogueLine
{
    void OnBeforeModifyLocalizedLine(DialogueLocalizedLine line);
}

/// <summary>Changes a line before it is shown: its speaker, its voice.</summary>
public interface IOnModifyLocalizedDialogueLine
{
    void OnModifyLocalizedLine(DialogueLocalizedLine line);
}

/// <summary>The story's text box, as the presenter needs it.</summary>
public interface IDialogueLineView : IDialoguePlaybackBase
{
    bool IsUIControlsVisible { get; }
    void ShowUIControls(bool show);

    /// <summary>Covers the screen, or opens it.</summary>
    Task CoverAsync(bool cover, float seconds);
}

/// <summary>Lets the player choose. Without a component that shows choices, the story takes the first one.</summary>
public interface IDialogueOptionsView : IDialoguePlaybackBase;

/// <summary>Called each time that the text box has shown a line to its end.</summary>
public interface IDialoguePlaybackEventHandler_LineViewCompleted
{
    void OnLineViewCompleted();
}
