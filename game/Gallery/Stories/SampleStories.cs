using Autofac;
using Brindle;
using Brindle.Battle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Plays one story on one template, for gallery pages: with the real runner, commands and sound, but without the game around them.
/// </summary>
public abstract class SampleStoryGame : SampleGame
{
    protected abstract string Story { get; }

    /// <summary>Holds all components of the screen that take part.</summary>
    protected abstract string Template { get; }

    public SampleStoryPresenter Presenter { get; private set; } = null!;

    protected override void AddServices(ContainerBuilder builder)
    {
        var commands = new[] { typeof(StoryCommandKeyBase).Assembly, typeof(SampleStoryGame).Assembly };
        builder.RegisterAssemblyTypes(commands).AssignableTo<StoryCommandKeyBase>().AsSelf().SingleInstance();
        builder.RegisterAssemblyTypes(commands).AssignableTo<IStoryCommandAssetProvider>().AsSelf().As<IStoryCommandAssetProvider>().SingleInstance();
        builder.RegisterType<SampleStories>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<DataStoreService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<SampleReader>().AsImplementedInterfaces().SingleInstance();
    }

    protected override async Task StartAsync()
    {
        StoryCompiler.Register(Host.Part<AssetLibrary>());
        var screen = Popups.InjectableInstantiator.Builder(Host.Part<TemplateLibrary>().Get(Template)).SetParent(Transform).Instantiate()!;
        var scope = Services.Resolve<IAssetCatalogService>().CreateScope<StandardAssetScope>();
        var program = await scope.LoadAssetAssetAsync<StoryProgram>(Story) ?? throw new InvalidOperationException($"The story '{Story}' can't be read.");
        var presets = Services.Resolve<IModelMultiContainerProvider>() is Duskmere.ContentFolder content ? content.Read<StoryPresets>("StoryPresets.json") : new();

        Presenter = Popups.InjectableInstantiator.New<SampleStoryPresenter>("Presenter").SetParent(Transform).Instantiate()!;
        var headers = new StoryEventScriptHeaders(Story, program);
        headers.ApplyPresets(presets);
        Presenter.InitializeHeaders(headers);
        var resources = new StoryEventResources(Story, presets, scope, Services.Resolve<IEngineLocalization>());
        resources.InitializeVoicesLocation(headers);
        Presenter.AcquireResources(resources);
        Presenter.AddPlaybackComponent<AudioPlaybackController>();
        Presenter.ConnectPlaybacks(screen);
        Presenter.OnPlaybacksConnected();
        await Presenter.LoadResourcesAsync(new());
        Presenter.StartScript();
    }
}

public sealed class SampleStoryPresenter : DialogueScriptPresenterBase
{
    public override Task OnBuildAsync(object storyEventBuilder) => Task.CompletedTask;
}

public sealed class SampleReader : IPlayerNameInputHandler
{
    public bool CanShowName() => true;

    public string GetPlayerFirstName() => "Rowan";
}

/// <summary>Loads what a story's commands ask for, and lends the story a scope of sound.</summary>
public sealed class SampleStories(ILifetimeScope services, IAudioManager audio) : IStoryEventService
{
    private IAudioScope? audioScope;

    public IAudioScope CurrentAudioScope => audioScope is { IsDisposed: false } ? audioScope : audioScope = audio.CreateScope();

    public T CreateCommandKey<T>() where T : StoryCommandKeyBase => services.Resolve<T>();

    public void RegisterForAudioScope(SceneObject item, DialogueHeaderAudioScopeOptions? option) => CurrentAudioScope.AddOwner(item);

    public async Task<bool> PreloadAllResources(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        await TryPreloadLocalizationAsync(resources, headers);
        return await PreloadAssets(resources, headers);
    }

    public async Task<bool> PreloadAssets(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        var collectors = services.Resolve<IEnumerable<IStoryCommandAssetProvider>>().ToArray();
        foreach (var node in (headers as StoryEventScriptHeaders)?.Project?.Nodes ?? [])
        {
            foreach (var step in node.Steps.OfType<RunCommandStep>())
            {
                if (!DialogueUtility.TryCreateCommand(step.Text, out var command))
                    continue;
                foreach (var collector in collectors.Where(x => command.EqualsAliasName(x.Key.CommandName) || x.Key.Aliases.Any(command.EqualsAliasName)))
                    collector.CollectAsset(resources, node.Name, new(collector.Key.CommandName, command.Alias, command.Args), null);
            }
        }
        await resources.LoadMissingAssetAssetsAsync([.. resources.CollectedAssetInfo]);
        return true;
    }

    public async Task<bool> TryPreloadLocalizationAsync(StoryEventResources resources, StoryEventHeaderBase headers)
    {
        foreach (var table in headers.HeaderValue(StoryEventHeaderKeys.Localization) ?? [])
            await resources.LoadLocalizationAsync(table);
        return true;
    }

    public void InitializeVoicesLocation(StoryEventResources? resources, StoryEventHeaderBase? headers)
    {
        if (headers is not null)
            resources?.InitializeVoicesLocation(headers);
    }

    public void StartStory(string storyPath, StoryType storyType = StoryType.StoryEvent) { }

    public Task<IDialogueScriptPresenter?> StartStoryAsync(string storyName, StoryType storyType = StoryType.StoryEvent) => Task.FromResult<IDialogueScriptPresenter?>(null);

    public void ShowLoadingIndicator() { }

    public void StopLoadingIndicator() { }
}
