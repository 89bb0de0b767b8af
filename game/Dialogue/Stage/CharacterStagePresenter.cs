using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Sets one character on the stage of a screen and lets it speak there. It stays as long as the screen, and of several wishes the last one counts.
/// </summary>
public abstract class CharacterStagePresenter : DialogueScriptPresenterBase
{
    private AudioPlaybackController audioController = null!;

    /// <summary>The model that was asked for, and the one on stage.</summary>
    private string? wished, shown;

    public DialogueScenePlaybackController SceneController { get; private set; } = null!;
    public bool IsSpeaking => !Disposed && DialogueRunner.IsDialogueRunning;

    /// <summary>The character has asked a question, and its choices are shown.</summary>
    public bool IsAsking => IsSpeaking && DialogueRunner.IsExecutionStateWaitingOnOptionSelection;
    protected bool IsStageEmpty => shown is null;

    public override Task OnBuildAsync(object storyEventBuilder) => throw new InvalidOperationException($"{GetType().Name} is built by its screen.");

    public void StopScript()
    {
        if (!IsSpeaking)
            return;
        DialogueRunner.Stop();
        audioController.StopVoice();
    }

    /// <summary>Keeps the stage and its character between two stories.</summary>
    public override void OnDialogueComplete() => ResetPropertiesOnComplete();

    /// <param name="lineView">Shows the lines, the stage in an image below them, and choices if it can.</param>
    protected async Task BuildStageAsync(DialogueScriptPlaybackLineView lineView, SceneObject scene)
    {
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
        // Its voice belongs to no screen that would end it.
        OnScriptCompleted += audioController.StopVoice;
        ConnectPlayback(lineView);
        if (lineView.GetComponentInChildren<DialogueScriptOptionsListPlaybackView>() is { } options)
            ConnectPlayback(options);
        ConnectPlayback(SceneController);
        OnPlaybacksConnected();
        lineView.SetAutoAdvance(true, notifyPresenter: false);
    }

    /// <param name="fadeSeconds">0 shows the character at once.</param>
    /// <returns>False when another character was asked for meanwhile.</returns>
    protected async Task<bool> SetOnStageAsync(string character, string model, float fadeSeconds)
    {
        wished = model;
        if (shown == model)
            return true;
        StopScript();
        await Resources.LoadSingleMissingAssetAsync(model, model, typeof(SceneObject));
        if (!Disposed)
            await Resources.LoadSingleMissingAssetAsync(model, $"{model}.json", typeof(Actor));
        if (Disposed || wished != model)
            return false;
        // Wished for once more while it was loaded.
        if (shown == model)
            return true;

        SceneController.Cast.DestroyAllActors();
        shown = model;
        if (SceneController.Cast.CreateActor(character, model) is not { } actor)
            return false;
        if (actor.DialogueRenderer is DialogueLayeredModelController { LayeredModel: { } figure })
            await Wait.Until(() => figure == null || !figure.IsLoading, DestroyToken);
        if (Disposed || actor.IsDestroyed)
            return false;
        actor.DialogueTransform?.SetPositionCenter();
        if (fadeSeconds > 0 && SceneController.IsActiveAndEnabled && actor.DialogueRenderer is { } renderer)
            SceneController.StartRoutine(renderer.StartFadeInRoutine(fadeSeconds, default));
        return wished == model;
    }

    /// <summary>Ends the gesture and the face of the last story.</summary>
    protected async Task RestAsync()
    {
        if (SceneController.Cast.Actors.FirstOrDefault()?.DialogueRenderer is DialogueLayeredModelController figure)
            await figure.ReturnToDefaultAnimationAsync();
    }

    protected void ClearStage()
    {
        (wished, shown) = (null, null);
        SceneController.Cast.DestroyAllActors();
    }
}
