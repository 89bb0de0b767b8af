using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Plays a story without its stage: whatever nobody performs is written down.</summary>
[Gallery("Story", "Stories")]
public sealed class StoryPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        root.AddComponent<StoryPageGame>();
        ObjectCopier.Copy(root.Host.Part<TemplateLibrary>().Get("Gallery/Story"), root.Transform);
    }
}

public sealed class StoryPageGame : SampleGame
{
    private const string Story = "Rehearsal";

    protected override void AddServices(ContainerBuilder builder) => StoryServices.AddSample(builder, Host);

    protected override Task StartAsync() => PlayAsync();

    /// <summary>From the beginning; what was saved stays.</summary>
    public async Task PlayAsync()
    {
        var page = GetComponentInChildren<StoryPageView>()!;
        page.Game = this;
        var service = Services.Resolve<StoryEventService>();
        await service.Build(Story).ConnectPlaybacks(SceneObject).StartStoryAsync();
    }
}

/// <summary>Takes every command that nobody else does, and shows the latest.</summary>
public sealed class StoryPageView : DialoguePlaybackBase
{
    private const int Most = 14;

    [Authored] private Label commands = null!;
    [Authored] private SceneObject again = null!;

    private readonly List<string> told = [];

    private sealed record Word(string CommandName) : IStoryCommandKey
    {
        public string[] Aliases => [];
    }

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

    protected override void OnDialogueAwake()
    {
        var program = ((StoryEventScriptHeaders)Presenter!.Headers!).Project!;
        var words = StoryAssetCollection.SearchProgramForCommands(program).Where(x => x.Instruction == AssetInfoInstruction.RunCommand).Select(x => x.Value.Split(' ')[0]);
        foreach (var word in words.Distinct().Where(x => !Presenter.CommandDispatcher.CommandHandlers.ContainsKey(x)))
            Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word(word), Note));
    }

    protected override void OnDialogueComplete()
    {
        Show("The end");
        again.SetActive(true);
    }

    private void Note(IRunDialogueCommandContext context)
    {
        Show(context.Command.ToString());
        context.Success = true;
    }

    private void Show(string line)
    {
        told.Add(line);
        commands.Text = string.Join('\n', told.TakeLast(Most));
    }
}
