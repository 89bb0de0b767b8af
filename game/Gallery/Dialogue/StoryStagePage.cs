using Nightlore.Engine;

namespace Nightlore;

/// <summary>A story's stage and every command that acts on it.</summary>
[Gallery("StoryStage", "Stories")]
public sealed class StoryStagePage() : TemplatePage("Gallery/StoryStage");

/// <summary>The same with perspective: what is far away moves less.</summary>
[Gallery("StoryStageDeep", "Stories")]
public sealed class StoryStageDeepPage() : TemplatePage("Gallery/StoryStageDeep");

/// <summary>Stands where the text box of a story would: it shows the stage.</summary>
public sealed class StoryStagePageLineView : DialoguePlaybackBase, IDialogueLineView
{
    public bool IsUIControlsVisible => true;

    /// <summary>Lines stay, as with a reader who looks at the picture.</summary>
    public bool HoldsLines { get; set; }

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        if (!HoldsLines)
            base.RunLine(line, onDialogueLineFinished);
    }

    public void ShowUIControls(bool show) { }

    public Task CoverAsync(bool cover, float seconds) => Task.CompletedTask;
}
