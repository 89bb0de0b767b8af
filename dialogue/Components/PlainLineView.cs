/*
 * Shows a line in two labels and its choices as one copied button per option. RunLine fills the
 * labels, and a tap reaches the presenter through GoOn. RunOptions keeps the presenter's callback
 * in choose and builds the buttons; a click goes to Choose, which clears both before it answers.
 * When playback stops, callback and buttons go as well, so a late click finds nothing to answer.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A text box without any art: the name, the line, the choices. A tap goes on.</summary>
public sealed class PlainLineView : DialoguePlaybackBase, IDialogueLineView, IDialogueOptionsView
{
    [Authored] private Label speaker = null!;
    [Authored] private Label text = null!;
    [Authored] private SceneObject choices = null!;
    [Authored] private SceneObject choiceTemplate = null!;
    private Action<int>? choose;

    public bool IsUIControlsVisible => SceneObject.ActiveSelf;

    public void ShowUIControls(bool show) => SceneObject.SetActive(show);

    public Task CoverAsync(bool cover, float seconds) => Task.CompletedTask;

    [Wired]
    public void GoOn() => Presenter.Live()?.UserRequestedViewAdvancement();

    [Wired]
    public void Choose(int option)
    {
        if (choose is not { } callback)
            return;
        // Cleared before the call, so a second click does nothing, and a callback that opens new
        // choices at once keeps the ones it sets up.
        choose = null;
        RemoveChoices();
        callback(option);
    }

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        speaker.SceneObject.SetActive(line.TrySetVisibleActorNameToText(speaker));
        line.ApplyLineToText(text);
        // Only a skipped line reports its end here; a shown one waits for GoOn.
        if (line.SkipLine)
            onDialogueLineFinished?.Invoke();
    }

    public override void RunOptions(DialogueOptionPlaybackState options, Action<int> onOptionSelected)
    {
        RemoveChoices();
        choose = onOptionSelected;
        foreach (var option in options.Options)
        {
            var button = ObjectCopier.Copy(choiceTemplate, choices.Transform);
            button.Name = $"Choice{option.DialogueOptionID + 1}";
            button.GetComponentInChildren<Label>()!.Text = option.Line.ParsedText;
            button.GetComponent<Button>()!.Interactable = option.IsAvailable;
            button.GetComponent<Button>()!.OnClick.AddListener(() => Choose(option.DialogueOptionID));
            button.SetActive(true);
        }
    }

    protected override void OnPlaybackProcessStopped()
    {
        base.OnPlaybackProcessStopped();
        choose = null;
        RemoveChoices();
    }

    private void RemoveChoices()
    {
        // Inactive children stay, which spares a template kept switched off under choices.
        foreach (var button in choices.Transform.Children.Where(x => x.SceneObject.ActiveSelf).ToArray())
            button.SceneObject.Destroy();
    }
}
