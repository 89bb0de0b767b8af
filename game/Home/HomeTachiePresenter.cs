using Brindle;
using Brindle.Battle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Puts whoever waits at home on a stage, and lets them speak from a story of their own. It stays as long as the home screen does.</summary>
public sealed class HomeTachiePresenter : DialogueScriptPresenterBase
{
    private const float FadeSeconds = 0.4f;

    private HomeTachieService homeTachieService = null!;
    private DialogueScriptPlaybackLineView lineView = null!;
    private AudioPlaybackController audioController = null!;
    private string? shownModel;
    private string? lastNode;
    private int requests;

    public DialogueScenePlaybackController SceneController { get; private set; } = null!;
    public bool IsSpeaking => !Disposed && DialogueRunner.IsDialogueRunning;

    [Inject]
    public void Constructor(HomeTachieService homeTachieService) => this.homeTachieService = homeTachieService;

    public override Task OnBuildAsync(object storyEventBuilder) =>
        throw new InvalidOperationException($"Need access to home screen to load home scripts. Please call {nameof(BuildWithHomeTachieAsync)} instead of {nameof(OnBuildAsync)}");

    /// <param name="lineView">Shows the lines, and below it an image shows the stage.</param>
    public async Task BuildWithHomeTachieAsync(DialogueScriptPlaybackLineView lineView, SceneObject scene)
    {
        this.lineView = lineView;
        DontDestroyOnComplete = true;
        AddAsDependant(scene);
        var resources = await ((StoryEventService)StoryEventService).CreateResourcesAsync(Headers!);
        if (Disposed)
        {
            resources.Dispose();
            return;
        }
        AcquireResources(resources);
        SceneController = scene.GetComponent<DialogueScenePlaybackController>()!;
        audioController = AddPlaybackComponent<AudioPlaybackController>();
        audioController.RemoveScope();
        ConnectPlayback(lineView);
        ConnectPlayback(SceneController);
        OnPlaybacksConnected();
        lineView.SetAutoAdvance(true, notifyPresenter: false);
        lineView.HideTextBoxOnDialogueComplete = true;
    }

    /// <summary>Brings the person on stage whom the player chose. False when there is nobody, or somebody else was asked for meanwhile.</summary>
    public async Task<bool> CreateActorAsync()
    {
        if (Disposed)
            return false;
        var request = ++requests;
        var chosen = homeTachieService.GetActiveTachieFromCardOrCharacterOrPreview;
        if (chosen is not { LayeredModel: { Length: > 0 } model, CharacterName: { Length: > 0 } name })
        {
            SceneController.DestroyAllActors();
            shownModel = null;
            return false;
        }
        if (model == shownModel)
            return true;
        StopScript();
        var resources = Resources;
        await resources.LoadSingleMissingAssetAsync(model, model, typeof(SceneObject));
        if (Disposed)
            return false;
        await resources.LoadSingleMissingAssetAsync(model, $"{model}.json", typeof(Actor));
        if (Disposed || request != requests)
            return false;

        var isFirst = shownModel is null;
        SceneController.DestroyAllActors();
        shownModel = model;
        if (SceneController.CreateActor(name, model) is not { } actor)
            return false;
        if (actor.DialogueRenderer is DialogueLayeredModelController { LayeredModel: { } figure })
            await Wait.Until(() => figure == null || !figure.IsLoading, DestroyToken);
        if (Disposed || request != requests)
            return false;
        actor.DialogueTransform?.SetPositionCenter();
        if (!isFirst && SceneController.IsActiveAndEnabled && actor.DialogueRenderer is { } renderer)
            SceneController.StartRoutine(renderer.StartFadeInRoutine(FadeSeconds, default));
        return true;
    }

    /// <summary>Says one of the lines that may be said, and not the one that was said last.</summary>
    /// <param name="isHeard">Asked at the last moment: much may have happened while the words were loaded.</param>
    /// <returns>The line, or none when nothing can be said now.</returns>
    public async Task<HomeScreenScheduleItemResult?> StartScriptByType(IReadOnlyList<HomeScreenChatType> types, Func<bool> isHeard)
    {
        if (!await CreateActorAsync() || !await EnsureScriptLoadedAsync())
            return null;
        var items = await homeTachieService.GetSchedules(types);
        if (Disposed || IsSpeaking || !SceneController.IsActiveAndEnabled || !isHeard())
            return null;
        items.RemoveAll(x => !DialogueRunner.NodeExists(x.Node));
        HomeChatRules.FilterByPriority(items);
        if (items.Exists(x => x.Node != lastNode))
            items.RemoveAll(x => x.Node == lastNode);
        if (items.Count == 0)
            return null;
        var item = items[Host.Random.Next(items.Count)];
        lastNode = item.Node;
        OnScriptStarted();
        return DialogueRunner.StartDialogue(item.Node) ? item : null;
    }

    public void StopScript()
    {
        if (Disposed || !IsSpeaking)
            return;
        DialogueRunner.Stop();
        audioController.StopVoice();
    }

    /// <summary>The stage stays, and so does who stands there.</summary>
    public override void OnDialogueComplete() => ResetPropertiesOnComplete();

    /// <summary>False for somebody who has nothing to say.</summary>
    private async Task<bool> EnsureScriptLoadedAsync()
    {
        if (Disposed || homeTachieService.GetActiveTachieFromCardOrCharacterOrPreview?.HomeScript is not { Length: > 0 } script)
            return false;
        if (Headers!.Address == script)
            return true;
        StopScript();
        await LoadProjectByAddressAsync(script);
        if (Disposed)
            return false;
        await StoryEventService.PreloadAllResources(Resources, Headers);
        return Headers?.Address == script;
    }
}
