/*
 * Writes each command that the story's runner reports into a label, and offers to play again at
 * the end. PlayAgain needs Game, which StoryPageGame sets before it starts the story.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the latest commands.</summary>
public sealed class StoryPageView : DialoguePlaybackBase
{
    private const int Most = 17;

    [Authored] private Label commands = null!;
    [Authored] private SceneObject again = null!;

    private readonly List<string> told = [];

    public StoryPageGame? Game { get; set; }

    /// <summary>All commands that the story gave, in their order.</summary>
    public IReadOnlyList<string> Told => told;

    [Wired]
    public void PlayAgain()
    {
        told.Clear();
        again.SetActive(false);
        Game!.PlayAsync().Forget();
    }

    protected override void OnInitialized() => Presenter!.DialogueRunner.OnCommand += Show;

    protected override void OnDialogueComplete()
    {
        Show("The end");
        again.SetActive(true);
    }

    private void Show(string line)
    {
        told.Add(line);
        // The list keeps everything, the label only the end: after 20 commands it shows the 4th to
        // the 20th.
        commands.Text = string.Join('\n', told.TakeLast(Most));
    }
}
