/*
 * Checks the story that the first gallery word names, shows its mistakes, plays it and lists a
 * button for each node. OnStarted does the checking, and ends early, without buttons, for an
 * unknown name or a file that can't be read. PlayAsync serves both the first start and the
 * buttons, and keeps the gallery words at the node being read.
 */
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lies below the story: its mistakes, and its nodes, each to begin with.</summary>
public sealed class WrittenStoryView : UICanvasView<EmptyViewModel>
{
    [Authored] private Label story = null!;
    [Authored] private Label mistakes = null!;
    [Authored] private Transform list = null!;

    [Inject] private StoryEventService stories = null!;

    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    private GalleryPages Pages => Host.Part<GalleryPages>();

    protected override void OnStarted()
    {
        base.OnStarted();
        // Needs at least one word; StoryPage adds the game of this view only when there is one.
        var (name, node) = (Pages.Words[0], Pages.Words.ElementAtOrDefault(1));
        story.Text = name;
        var files = StoryFolder.FilesIn(ContentFolder.Find()).ToDictionary(static x => Path.GetFileNameWithoutExtension(x));
        if (!files.TryGetValue(name, out var file))
        {
            mistakes.Text = TextMarkup.Escape($"There is no content/stories/{name}{StoryProgram.FileEnding}{NearMiss.Hint(name, files.Keys)}");
            return;
        }
        using var check = new StoryCheck(Host);
        var (program, found) = check.Read(file);
        mistakes.Text = TextMarkup.Escape(string.Join('\n', found));
        if (program is null)
            return;
        // An unknown node starts nothing. A story with mistakes starts by itself only when a node
        // was named; otherwise it waits for one of the buttons below.
        if (node is not null && !program.NodeExists(node))
            mistakes.Text += '\n' + TextMarkup.Escape($"There is no node '{node}'{NearMiss.Hint(node, program.Nodes.Select(static x => x.Name))}");
        else if (found.Count == 0 || node is not null)
            PlayAsync(name, node).Forget();

        foreach (var other in program.Nodes.Select(static x => x.Name))
        {
            var button = ObjectCopier.Copy(Host.Part<TemplateLibrary>().Get("Widgets/SmallButton"), list);
            (button.Name, button.GetComponentInChildren<Label>()!.Text) = (other, other);
            button.GetComponent<Button>()!.OnClick.AddListener(() => PlayAsync(name, other).Forget());
        }
    }

    private async Task PlayAsync(string name, string? node)
    {
        // The words name the chosen node before the start, and then follow each node that begins.
        // A presenter that is already disposed isn't listened to.
        Pages.Words = node is null ? [name] : [name, node];
        if (await stories.Build(name).From(node).StartStoryAsync() is DialogueScriptPresenterBase { Disposed: false } presenter)
            presenter.DialogueRunner.OnNodeStart += other => Pages.Words = [name, other];
    }
}
