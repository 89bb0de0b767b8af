using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sets one character on the stage of a screen and lets it speak there. It stays as long as the screen, and of several wishes the last one counts.</summary>
public abstract class CharacterStagePresenter : DialogueScriptPresenterBase
{
    private AudioPlaybackController audioController = null!;

    public DialogueScenePlaybackController SceneController { get; private set; } = null!;
    public bool IsSpeaking => !Disposed && DialogueRunner.IsDialogueRunning;

    public override Task OnBuildAsync(object storyEventBuilder) => throw new InvalidOperationException($"{GetType().Name} is built by its screen.");

    public void StopScript()
    {
        if (!IsSpeaking)
            return;
        DialogueRunner.Stop();
        audioController.StopVoice();
    }

    /// <summary>The stage stays, and so does who stands there.</summary>
    public override void OnDialogueComplete() => ResetPropertiesOnComplete();

    /// <param name="lineView">Shows the lines, and below it an image shows the stage.</param>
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
        ConnectPlayback(lineView);
        ConnectPlayback(SceneController);
        OnPlaybacksConnected();
        lineView.SetAutoAdvance(true, notifyPresenter: false);
    }

    /// <param name="fadeSeconds">None for whoever is simply there.</param>
    /// <param name="isWanted">Somebody else may be asked for while this one is loaded.</param>
    /// <returns>Whether the character stands there now.</returns>
    protected async Task<bool> SetOnStageAsync(string character, string model, float fadeSeconds, Func<bool> isWanted)
    {
        StopScript();
        await Resources.LoadSingleMissingAssetAsync(model, model, typeof(SceneObject));
        if (!Disposed)
            await Resources.LoadSingleMissingAssetAsync(model, $"{model}.json", typeof(Actor));
        if (Disposed || !isWanted())
            return false;

        SceneController.DestroyAllActors();
        if (SceneController.CreateActor(character, model) is not { } actor)
            return false;
        if (actor.DialogueRenderer is DialogueLayeredModelController { LayeredModel: { } figure })
            await Wait.Until(() => figure == null || !figure.IsLoading, DestroyToken);
        if (Disposed || !isWanted())
            return false;
        actor.DialogueTransform?.SetPositionCenter();
        if (fadeSeconds > 0 && SceneController.IsActiveAndEnabled && actor.DialogueRenderer is { } renderer)
            SceneController.StartRoutine(renderer.StartFadeInRoutine(fadeSeconds, default));
        return true;
    }
}
