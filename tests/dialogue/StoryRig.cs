using System.Reflection;
using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore.Tests;

/// <summary>Plays a script without a game: one component reads all lines, makes the choices and writes down the commands.</summary>
public sealed class StoryRig : IDisposable
{
    private readonly IContainer container;

    public StoryRig(string script, bool records = true, string playerName = "Rowan")
    {
        Host = new();
        var builder = new ContainerBuilder();
        builder.RegisterInstance(Messenger);
        builder.RegisterInstance<ILogger>(new BConsole(Host, new() { Output = x => Log.Add(x.Text) }));
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        builder.RegisterType<AppSystemService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<LocalizationService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<AssetCatalogService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<StandardAssetScope>().ExternallyOwned();
        builder.RegisterInstance(Absent.Of<IPopupFactory>());
        builder.RegisterInstance(Absent.Of<IDataStoreServiceScriptVariableHandler>());
        builder.RegisterInstance<IPlayerNameInputHandler>(new NamedPlayer(playerName));
        builder.RegisterType<StoryRigService>().As<IStoryEventService>().SingleInstance();
        container = builder.Build();

        var program = StoryCompiler.Compile(script, "Test.story");
        var headers = new StoryEventScriptHeaders("Test", program);
        headers.SetBoolValue(nameof(headers.EnableRecording), records);
        headers.SetBoolValue(nameof(headers.UseScriptText), true);
        Presenter = container.Resolve<InjectableInstantiator>().New<StoryRigPresenter>("Presenter").Instantiate()!;
        Presenter.InitializeHeaders(headers);
        Presenter.AcquireResources(new("Test", new(), container.Resolve<StandardAssetScope>(), container.Resolve<IEngineLocalization>()));
        Reader = new SceneObject("Reader").AddComponent<StoryReader>();
        Presenter.ConnectPlayback(Reader);
        foreach (var word in StoryAssetCollection.SearchProgramForCommands(program).Where(x => x.Instruction == AssetInfoInstruction.RunCommand)
            .Select(x => x.Value.Split(' ')[0]).Distinct())
        {
            if (!Presenter.CommandDispatcher.CommandHandlers.ContainsKey(word))
                Presenter.AddCommandHandler(new PlaybackCommandHandlerAction(new Word(word), Note));
        }
    }

    private sealed record Word(string CommandName) : IStoryCommandKey
    {
        public string[] Aliases => [];
    }

    private sealed record NamedPlayer(string Name) : IPlayerNameInputHandler
    {
        public bool CanShowName() => true;

        public string GetPlayerFirstName() => Name;
    }

    public Host Host { get; }
    public IMessenger Messenger { get; } = new StrongReferenceMessenger();
    public List<string> Log { get; } = [];
    public StoryRigPresenter Presenter { get; }
    public StoryReader Reader { get; }
    public List<string> Told => Reader.Told;

    /// <summary>Starts the story and runs it until it ends or has to wait.</summary>
    public StoryRig Start()
    {
        Presenter.OnPlaybacksConnected();
        Presenter.StartScript();
        Host.Run(0.1);
        return this;
    }

    public void Dispose()
    {
        container.Dispose();
        Host.Dispose();
    }

    private void Note(IRunDialogueCommandContext context)
    {
        var text = context.Command.ToString().Trim();
        if (!text.StartsWith("ACTOR") && !text.StartsWith("VOICE") && !text.StartsWith("OVERRIDESPEAKER"))
            Told.Add("> " + text);
        context.Success = true;
    }
}

public sealed class StoryRigPresenter : DialogueScriptPresenterBase
{
    /// <summary>The place at which the player left the story.</summary>
    public StoryPlace? Left { get; set; }

    public override Task OnBuildAsync(object storyEventBuilder) => Task.CompletedTask;

    protected override StoryPlace? FindPlace() => Left;
}

public sealed class StoryRigService : IStoryEventService
{
    public IAudioScope CurrentAudioScope => throw new NotSupportedException();
    public void StartStory(string storyPath, StoryType storyType) => throw new NotSupportedException();
    public Task<IDialogueScriptPresenter?> StartStoryAsync(string storyName, StoryType storyType) => throw new NotSupportedException();
    public T CreateCommandKey<T>() where T : StoryCommandKeyBase => Activator.CreateInstance<T>();
    public void RegisterForAudioScope(SceneObject item, DialogueHeaderAudioScopeOptions? option) { }
    public Task<bool> PreloadAllResources(StoryEventResources resources, StoryEventHeaderBase headers) => Task.FromResult(true);
    public void InitializeVoicesLocation(StoryEventResources? resources, StoryEventHeaderBase? headers) { }
    public Task<bool> TryPreloadLocalizationAsync(StoryEventResources resources, StoryEventHeaderBase headers) => Task.FromResult(true);
    public Task<bool> PreloadAssets(StoryEventResources resources, StoryEventHeaderBase headers) => Task.FromResult(true);
    public void ShowLoadingIndicator() { }
    public void StopLoadingIndicator() { }
}

/// <summary>A service that a story must not need.</summary>
public class Absent : DispatchProxy
{
    public static T Of<T>() where T : class => Create<T, Absent>();

    protected override object? Invoke(MethodInfo? targetMethod, object?[]? args) =>
        throw new NotSupportedException($"{targetMethod?.DeclaringType?.Name}.{targetMethod?.Name}");
}
