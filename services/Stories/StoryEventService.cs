/*
 * Leads a story from its name to a presenter that plays it. StartStoryAsync lets one start through
 * the gate at a time; StartAsync then gets the headers and either queues them on a presenter that
 * is already playing or has CreatePresenter make one, whose OnBuildAsync receives the builder.
 * activePresenters is the shared register: it is used to refuse a story that is already running,
 * to find a presenter to reuse and to tell whether stories need an audio scope. Objects enter it
 * in CreatePresenter and leave it through RemoveFromTrack, EndAll or Dispose.
 */
using Autofac;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Starts every story of the game, one start at a time, and knows the presenter of each. The headers of a story name its presenter, its popup and its stage.
/// </summary>
[GameService]
public sealed partial class StoryEventService(
    InjectableInstantiator instantiator, IStoryPresetsSource presetsSource, PopupFactory popupFactory, PopupNavigation popupNavigation,
    IAssetCatalogService assetService, IEngineLocalization localization, IEnumerable<IStoryCommandAssetProvider> assetProviders, ILifetimeScope lifetimeScope,
    IAudioManager audioManager, ILogger logger, InputService inputService) : IStoryEventService, IStoryAudio, IEndsBeforeRestart, IDisposable
{
    /// <summary>
    /// Also names the input block, so Block in StartStoryAsync and RemoveBlock in StartAsync must
    /// go on using the same string.
    /// </summary>
    private const string Tag = nameof(StoryEventService);
    private const string LoadingError = "StoryEventLoadingError";

    private readonly List<SceneObject> activePresenters = [];
    /// <summary>
    /// By presenter key. Only templates that loaded are kept, and they are held until Dispose
    /// releases them.
    /// </summary>
    private readonly Dictionary<string, AssetHandle<SceneObject>> presenterTemplates = [];
    private readonly FrameTaskSemaphoreSlim startGate = new();
    private readonly Host host = Host.Current;
    private long counter;
    private bool disposed;

    public IReadOnlyList<SceneObject> Presenters => activePresenters;
    public IAudioManager AudioManager => audioManager;
    public IEngineLocalization LocalizationService => localization;

    /// <summary>The game ends, or begins anew: what ends now wasn't ended by the player.</summary>
    public bool IsOver => disposed || GameLifetimeScope.FindFast() is { Restarting: true } || host.ExitToken.IsCancellationRequested;

    public StoryEventBuilder Build(string storyName, StoryType storyType = StoryType.StoryEvent) => new(this, storyName, storyType);

    public void StartStory(string storyPath, StoryType storyType = StoryType.StoryEvent) => StartStoryAsync(storyPath, storyType).Forget();

    public Task<IDialogueScriptPresenter?> StartStoryAsync(string storyName, StoryType storyType = StoryType.StoryEvent) =>
        Build(storyName, storyType).StartStoryAsync();

    public async Task<IDialogueScriptPresenter?> StartStoryAsync(StoryEventBuilder builder)
    {
        // Asked before the wait at the gate. The game may end during that wait, so CreatePresenter
        // asks again.
        if (IsOver)
            return null;
        // The order matters: input is blocked only once the gate is passed, and on the way out the
        // block goes before the gate opens, so the next start can't set its own block under the
        // same tag too early.
        using var held = await startGate.EnterAsync();
        using var block = inputService.Block(Tag);
        return await StartAsync(builder);
    }

    /// <summary>A presenter that is playing, and takes this story after the present one.</summary>
    public IDialogueScriptPresenter? GetExistingPresenterForSettings(StoryEventHeaderBase headers) =>
        headers.UseExistingPresenter ? PresentersAlive.FirstOrDefault(x => x.PresenterKeyName == headers.HeaderPresenter) : null;

    public async Task<IDialogueScriptPresenter?> CreatePresenter(StoryEventHeaderBase headers)
    {
        var key = headers.HeaderPresenter ?? "";
        if (!presenterTemplates.TryGetValue(key, out var template))
        {
            template = assetService.LoadAsset<SceneObject>(key);
            await template.WaitAsync();
            // The game may have ended during the wait. Dispose may then have emptied the cache
            // already, and a template added now would not be released by it.
            if (IsOver || template.Result is null)
                assetService.Release(template);
            else
                presenterTemplates[key] = template;
        }
        if (IsOver)
            return null;
        if (template.Result is not { } original)
        {
            logger.LogError(Tag, $"Unable to find presenter template {key}");
            return null;
        }

        // The counter goes up before it is used, so the first presenter's name ends in [1] and the
        // second's in [2], which tells two runs of one story apart.
        var item = instantiator.Builder(original).Rename($"{headers.BaseFilename} {original.Name} [{++counter}]").Instantiate();
        if (item?.GetComponent<IDialogueScriptPresenter>() is not { } presenter)
        {
            logger.LogError(Tag, $"The template {key} has no presenter on its object");
            item?.Destroy();
            return null;
        }
        // Key and headers are set before the object is listed, because
        // GetExistingPresenterForSettings compares the key and StartAsync the address in the
        // headers.
        presenter.PresenterKeyName = key;
        presenter.InitializeHeaders(headers);
        activePresenters.Add(item);
        // Gives the presenter the means to take itself off the list when it ends.
        presenter.ActiveDisposable = new Release(() => RemoveFromTrack(presenter));
        return presenter;
    }

    /// <summary>Opens the screen that the story's headers name, and connects its components.</summary>
    public async Task<IVisualCanvasBase?> CreatePopupFromHeader(IDialogueScriptPresenter presenter)
    {
        if (presenter.Headers?.HeaderPopupName is not { Length: > 0 } name)
            return null;
        // An open popup is reused only if the headers ask for it, with those on the stack searched
        // before the pinned ones. If none has the name, the popup is opened like any other.
        var popup = presenter.Headers.GetBoolValue(StoryEventHeaderKeys.UseExistingPopup)
            ? popupFactory.AllEntriesOnStack.Concat(popupFactory.AllPinnedPopups).FirstOrDefault(x => x.Setting.Name == name)?.Popup
            : null;
        // A name that the factory has no setting for is taken as a target for navigation; if that
        // leads to something that isn't a visual canvas, the result is null.
        popup ??= popupFactory.TryGetPopupSettingByAddressOrType(name, out PopupAssetReferenceSetting? setting)
            ? await popupFactory.ShowPopupFromSettingsAsync<IVisualCanvasBase>(setting)
            : await popupNavigation.NavigateAsync(name) as IVisualCanvasBase;
        if (popup.Live() is null)
            return null;
        // The presenter may have ended while the screen was opening. Nothing is connected then,
        // but the popup is still returned.
        if (presenter.Live() is not null)
        {
            presenter.ConnectPlaybacks(popup!);
            presenter.AddAsDependant(popup!);
            RegisterForAudioScope(popup!.SceneObject, presenter.Headers?.AudioScope);
        }
        return popup;
    }

    /// <summary>The stage that the story's headers name.</summary>
    public async Task<SceneObject?> CreateSceneFromResource(IDialogueScriptPresenter presenter)
    {
        if (presenter.Headers?.HeaderSceneName is not { Length: > 0 } name)
            return null;
        var (template, _) = await assetService.LoadAssetAsync<SceneObject>(name);
        // Checked after the load, so that no stage is built for a presenter that ended in the
        // meantime.
        if (template is null || presenter.Live() is null)
            return null;
        var scene = instantiator.Builder(template).Rename($"{presenter.Headers?.BaseFilename} {template.Name}").Instantiate();
        if (scene is not null)
        {
            presenter.ConnectPlaybacks(scene);
            presenter.AddAsDependant(scene);
        }
        return scene;
    }

    public void RemoveFromTrack(IDialogueScriptPresenter presenter)
    {
        // Asked while its object ends: the reference is still good, though nothing else of it is.
        activePresenters.RemoveAll(x => x.IsDestroyed || ReferenceEquals(x.GetComponent<IDialogueScriptPresenter>(), presenter));
    }

    /// <summary>Ends a story whose screen is gone at once. It would go on to its end by itself, and count as read.</summary>
    public void EndAll()
    {
        // Works on a copy, since a presenter that ends can call RemoveFromTrack, which would
        // change the list during the loop.
        foreach (var item in activePresenters.ToArray())
            item.DestroyNow();
        activePresenters.Clear();
    }

    public void Dispose()
    {
        // Comes first, so that work still waiting sees it: CreatePresenter then returns null, and
        // LoadNextStoryAsync disposes what it has made.
        disposed = true;
        foreach (var item in activePresenters.ToArray())
            item.Destroy();
        activePresenters.Clear();
        foreach (var template in presenterTemplates.Values)
            assetService.Release(template);
        presenterTemplates.Clear();
        ReleasePreloadedStories();
    }

    private IEnumerable<IDialogueScriptPresenter> PresentersAlive =>
        activePresenters.Where(x => !x.IsDestroyed).Select(x => x.GetComponent<IDialogueScriptPresenter>()).OfType<IDialogueScriptPresenter>();

    private async Task<IDialogueScriptPresenter?> StartAsync(StoryEventBuilder builder)
    {
        var name = builder.StoryEventName;
        // Starts pass the gate singly, so no other start can add the same story between this check
        // and CreatePresenter.
        if (PresentersAlive.Any(x => x.Headers?.Address == name))
        {
            logger.LogError(Tag, $"Story event {name} is already running");
            return null;
        }
        // If nothing matches, the default tuple has null headers and the story is loaded. A match
        // stays listed, so that its resources can be found later.
        var headers = preloadedStories.FirstOrDefault(x => x.Headers.Address == name).Headers ?? await GetStoryEventScriptAsync(name, builder.StoryType);
        if (headers is null)
        {
            popupFactory.ShowWarningPopupOnTopForKeyAsync(LoadingError).Forget();
            return null;
        }
        // Set at each start, so that preloaded headers, too, begin where this builder asks.
        // Without a node of its own the story begins at the program's usual one.
        if (headers is StoryEventScriptHeaders script)
            script.StartNode = builder.StartNode ?? StoryProgram.StartNode;
        if (GetExistingPresenterForSettings(headers) is { } playing)
        {
            // The caller gets the presenter that is already playing, with the story in its queue.
            // OnBuildAsync isn't called on this path.
            ForgetPreloaded(headers);
            playing.EnqueueScript(headers);
            return playing;
        }
        if (await CreatePresenter(headers) is not { } presenter)
        {
            headers.Dispose();
            return null;
        }

        // Input is freed before the build, while the gate stays closed: the player can act during
        // a long build, but another start still has to wait.
        inputService.RemoveBlock(Tag);
        try
        {
            await presenter.OnBuildAsync(builder);
        }
        catch (Exception e)
        {
            // Left standing, it would refuse the same story from now on.
            logger.LogException(e);
            // The presenter may have ended during the build, and then there is no object left to
            // destroy.
            if (presenter.Live() is not null)
                presenter.SceneObject.Destroy();
            popupFactory.ShowWarningPopupOnTopForKeyAsync(LoadingError).Forget();
            return null;
        }
        return presenter;
    }
}
