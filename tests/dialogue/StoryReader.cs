namespace Nightlore.Tests;

/// <summary>Finishes each line at once, unless <see cref="Waits"/> is set.</summary>
public sealed class StoryReader : DialoguePlaybackBase, IDialogueLineView, IDialogueOptionsView
{
    public List<string> Told { get; } = [];
    public List<DialogueLocalizedLine> Lines { get; } = [];

    /// <summary>Whether each line waits for <see cref="GoOn"/>.</summary>
    public bool Waits { get; set; }
    public DialogueOptionPlaybackState? Shown { get; private set; }
    public Action<int>? Choose { get; private set; }
    public bool IsUIControlsVisible => true;

    public void ShowUIControls(bool show) { }

    public Task CoverAsync(bool cover, float seconds) => Task.CompletedTask;

    public void GoOn() => Presenter!.UserRequestedViewAdvancement();

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        Lines.Add(line);
        Told.Add(line.IsNameTagVisible ? $"{line.LocalizedActorName}: {line.ParsedText}" : line.ParsedText);
        if (!Waits)
            onDialogueLineFinished?.Invoke();
    }

    public override void RunOptions(DialogueOptionPlaybackState options, Action<int> onOptionSelected)
    {
        Told.Add(string.Join(" ", options.Options.Select(x => x.IsAvailable ? $"[{x.Line.ParsedText}]" : $"({x.Line.ParsedText})")));
        (Shown, Choose) = (options, onOptionSelected);
    }

    protected override void OnDialogueComplete() => Told.Add("end");
}
