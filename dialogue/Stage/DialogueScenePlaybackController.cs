using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Puts a story on stage: it performs the commands for actors, places, objects and cameras, and follows every line.</summary>
public sealed partial class DialogueScenePlaybackController : DialoguePlaybackBase, IOnBeforeModifyLocalizedDialogueLine, IDialoguePlaybackEventHandler_LineViewCompleted, IOnStoryRemembered
{
    [Authored] private DialogueScene? m_DialogueScene;
    private InjectableInstantiator instantiator = null!;
    private IAudioManagerChannel? audioChannels;
    private IMessenger messenger = null!;
    private RuntimeRenderTextureRawImageController? shownOn;

    /// <summary>None on a screen whose stage is gone or was never there.</summary>
    public DialogueScene? DialogueScene { get => m_DialogueScene != null ? m_DialogueScene : null; set => m_DialogueScene = value; }
    public DialogueScene? GetActiveDialogueScene => DialogueScene;
    public SceneObject? GetActiveSceneObject => DialogueScene?.SceneObject;
    public Camera? GetActiveSceneCamera => GetActiveSceneObject?.GetComponentInChildren<Camera>();
    public RenderTextureProvider RenderTextureProvider { get; private set; } = null!;
    public RenderTextureFadeService RenderTextureFadeService { get; private set; } = null!;

    /// <summary>Objects and cameras of the scene.</summary>
    public DialogueSceneObjectsManager ObjectsManager
    {
        get
        {
            var manager = Scene.ObjectsManager;
            manager.Resources ??= Presenter.Live()?.Resources;
            return manager;
        }
    }

    private DialogueScene Scene => DialogueScene ?? throw new InvalidOperationException($"{this} has no scene: set one in its template.");

    [Inject]
    public void Constructor(
        InjectableInstantiator instantiator, IAudioManager audioManager, RenderTextureProvider renderTextureProvider,
        RenderTextureFadeService renderTextureFadeService, IMessenger messenger)
    {
        (this.instantiator, this.messenger) = (instantiator, messenger);
        audioChannels = audioManager as IAudioManagerChannel;
        (RenderTextureProvider, RenderTextureFadeService) = (renderTextureProvider, renderTextureFadeService);
    }

    /// <summary>The whole scene as one picture.</summary>
    public RuntimeRenderTextureData? GetOrCreateSceneRenderTexture() => DialogueScene?.GetOrCreateRenderTextureForScene();

    public DialogueScene? InitializeSceneWithStartingAssets()
    {
        GetActiveSceneObject?.SetActive(true);
        return DialogueScene;
    }

    /// <summary>The picture of a place, once it is loaded.</summary>
    public Sprite? GetBackground(string? name) => Resources.GetAssetOrDefault<Sprite>(name);

    public SceneObject? InstantiateTemplate(SceneObject template)
    {
        var instance = instantiator.Builder(template).UseTemplateName().SetParent(Scene.Transform).Instantiate();
        instance?.SetLayerDescending(Scene.SceneObject.Layer);
        return instance;
    }

    public override void DialogueStarted() => InitializeSceneWithStartingAssets();

    public override void RunLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        RunLine_VoiceHandling(line);
        if (CameraFocusOverride is { } focus)
            Scene.SetFocusWeights(focus.X, focus.Y, focus.Z);
        else
            SetAutoCameraFocus();
        UpdateActorsSorting();
        LightSpeakers(line);
        HideBehindCloseUp();
        MakeRoom();
        base.RunLine(line, onDialogueLineFinished);
    }

    public void OnLineRemembered(DialogueLocalizedLine line)
    {
        if (line is { SkipLine: false, DontSpeak: false })
            SetDrawOrderInFront(line.GetActorName());
    }

    public override void InterruptLine(DialogueLocalizedLine line, Action? onDialogueLineFinished)
    {
        StopVoice();
        ForEachActor(static x => x.OnInterrupt());
        base.InterruptLine(line, onDialogueLineFinished);
    }

    public override void DismissLine(Action? onDismissalComplete)
    {
        ForEachActor(static x => x.OnLineDismissed());
        base.DismissLine(onDismissalComplete);
    }

    public override void OnLineContinuedAfterDismiss()
    {
        ForEachActor(static x => x.OnLineContinued());
        ClearAndResetMouthMovement();
    }

    public override void OnVoiceLineCompleted() => ForEachActor(static x => x.OnVoiceLineCompleted());

    public void OnLineViewCompleted() => ForEachActor(static x => x.GetComponent<IDialogueMouth>()?.OnInterruptClearOnlyAutoMouthInputWhenNoVoice());

    /// <summary>Whoever came or was called last is the one who speaks.</summary>
    public void OnBeforeModifyLocalizedLine(DialogueLocalizedLine line)
    {
        if (CurrentActor is { } actor && !SpeaksFromElsewhere(actor))
            UpdateCurrentLocalizedLineWithSelectedActor(line, actor);
    }

    public void UpdateCurrentLocalizedLineWithSelectedActor(DialogueLocalizedLine? line, DialogueActor? actor)
    {
        if (line is null || actor == null)
            return;
        line.SelectedActor = actor!.ActorKeyName;
        line.LocalizedActorName = Presenter!.LineProvider.GetLocalizedString(actor.ActorKeyName);
    }

    protected override void OnInitialized()
    {
        var presenter = Presenter!;
        Scene.ObjectsManager.Resources = presenter.Resources;
        if (presenter.Headers is { } headers)
            Scene.RenderBackgroundVFX = headers.GetBoolValue(nameof(DialogueScene.RenderBackgroundVFX), Scene.RenderBackgroundVFX);

        var actor = presenter.CreateCommandKey<ActorCommandKey>();
        var background = presenter.CreateCommandKey<BackgroundCommandKey>();
        var item = presenter.CreateCommandKey<SceneObjectCommandKey>();
        var screen = presenter.CreateCommandKey<ScreenCommandKey>();
        presenter.AddCommandHandler(new ActorCommandHandler(actor, new(actor), this));
        presenter.AddCommandHandler(new BackgroundPlaybackCommandHandler(background, this, new(background)));
        presenter.AddCommandHandler(new SceneObjectCommandHandler(item, new(item), this));
        presenter.AddCommandHandler(new ScreenPlaybackCommandHandler(screen, new(screen), this, messenger));

        JoinRecorder(presenter);
        noiseSettings.Value = Scene.Noise?.Profile;
        noiseScalor.Value = Scene.GetNoiseScalor();
        BackgroundOpacity = Scene.GetBackgroundAlpha();
    }

    /// <summary>Whoever was on the way arrives, so that the story finds them there when it comes back to this point.</summary>
    protected override void OnPlaybackProcessStopped()
    {
        base.OnPlaybackProcessStopped();
        if (Actors.Exists(x => RenderTextureFadeService.IsFading(x.SceneObject)))
            RenderTextureFadeService.ForceCompleteAllFades();
    }

    /// <summary>The line view shows the stage, so that a mosaic or another light can lie over it. Without one the stage's camera draws to the screen.</summary>
    protected override void OnDialogueAwake()
    {
        shownOn = CharactersScreen;
        if (shownOn is { } screen)
            screen.RuntimeRenderTextureData = GetOrCreateSceneRenderTexture();
    }

    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (shownOn != null && DialogueScene is { } scene)
            scene.FitTo(shownOn!.SceneObject.Rect.Width);
    }

    /// <summary>Where the story's line view shows the stage.</summary>
    internal RuntimeRenderTextureRawImageController? CharactersScreen =>
        (Presenter.Live()?.LineView as Component)?.GetComponentInChildren<RuntimeRenderTextureRawImageController>();

    /// <summary>The line bears the name of somebody else of the cast: nobody on stage may move a mouth for it.</summary>
    private bool SpeaksFromElsewhere(DialogueActor actor)
    {
        var tag = Presenter!.NameTagOverride.Value;
        return !string.IsNullOrEmpty(tag) && tag != StorySpeakers.NameTagOf(actor.ActorKeyName) && StorySpeakers.Names.Any(x => StorySpeakers.NameTagOf(x) == tag);
    }

    private void RunLine_VoiceHandling(DialogueLocalizedLine line)
    {
        if (line.SkipLine)
            return;
        if (!line.DontSpeak)
        {
            SetDrawOrderInFront(line.GetActorName());
            SetMouthToEitherAudioOrAuto(line, line.GetActorName());
        }
        foreach (var speaker in line.Speakers ?? [])
            SetMouthToEitherAudioOrAuto(line, speaker);
    }

    private void SetMouthToEitherAudioOrAuto(DialogueLocalizedLine line, string? actorName)
    {
        if (!TryGetActor<IDialogueMouth>(actorName, out var mouth))
            return;
        if (line.Voice is not null && !line.IsVoiceHanyo)
            line.OnVoiceAudioUnitCreatedEvent(mouth.SetAudiolineMouthInput);
        else
            mouth.SetAutoMouthInput(1);
    }

    private void ClearAndResetMouthMovement()
    {
        if (Presenter.Live()?.CurrentLine is { } line)
        {
            foreach (var name in (line.Speakers ?? []).Prepend(line.GetActorName()))
            {
                if (TryGetActor<IDialogueMouth>(name, out var mouth))
                    mouth.ClearAutoMouthInput();
            }
        }
        StopVoice();
    }

    private void StopVoice()
    {
        if (Presenter.Live() is { } presenter)
            audioChannels?.GetChannel(AudioChannelType.Voice, presenter.SceneObject.GetComponentInParent<IAudioScope>())?.StopAndCleanupChannel();
    }

    private void ForEachActor(Action<DialogueActor> call)
    {
        foreach (var actor in Actors.ToArray())
            call(actor);
    }
}
