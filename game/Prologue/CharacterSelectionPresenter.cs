using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Lets each of those who could come along speak: one story with a node for each. It stays as long as its page, and whoever is looked at
/// interrupts whoever spoke before.
/// </summary>
public sealed class CharacterSelectionPresenter : DialogueScriptPresenterBase
{
    private const string Script = "CharacterSelect";
    private const float FadeSeconds = 0.3f;

    private DialogueScriptPlaybackLineView lines = null!;
    private DialogueScenePlaybackController stage = null!;
    private AudioPlaybackController audioController = null!;
    private string? shown;

    public bool IsSpeaking => !Disposed && DialogueRunner.IsDialogueRunning;

    public override Task OnBuildAsync(object storyEventBuilder) => throw new InvalidOperationException($"Its page builds it, by {nameof(BuildAsync)}.");

    /// <param name="lineView">Shows the lines, and an image in it the stage.</param>
    public async Task BuildAsync(DialogueScriptPlaybackLineView lineView, SceneObject scene)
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
        (lines, stage) = (lineView, scene.GetComponent<DialogueScenePlaybackController>()!);
        audioController = AddPlaybackComponent<AudioPlaybackController>();
        audioController.RemoveScope();
        ConnectPlayback(lineView);
        ConnectPlayback(stage);
        OnPlaybacksConnected();
        lineView.SetAutoAdvance(true, notifyPresenter: false);
        await LoadProjectByAddressAsync(Script);
        if (!Disposed)
            await StoryEventService.PreloadAllResources(Resources, Headers!);
    }

    /// <summary>Somebody steps forward and speaks. Whoever is quicker is seen: of several wishes the last one counts.</summary>
    public async Task ShowAsync(string character, string model)
    {
        if (Disposed)
            return;
        shown = character;
        Silence();
        await Resources.LoadSingleMissingAssetAsync(model, model, typeof(SceneObject));
        if (!Disposed)
            await Resources.LoadSingleMissingAssetAsync(model, $"{model}.json", typeof(Actor));
        if (Disposed || shown != character)
            return;
        stage.DestroyAllActors();
        if (stage.CreateActor(character, model) is not { } actor)
            return;
        if (actor.DialogueRenderer is DialogueLayeredModelController { LayeredModel: { } figure })
            await Wait.Until(() => figure == null || !figure.IsLoading, DestroyToken);
        if (Disposed || shown != character)
            return;
        actor.DialogueTransform?.SetPositionCenter();
        if (actor.DialogueRenderer is { } renderer)
            stage.StartRoutine(renderer.StartFadeInRoutine(FadeSeconds, default));
        StartScriptAtNode(character);
    }

    /// <returns>False for what is being said already.</returns>
    public bool StartScriptAtNode(string node)
    {
        if (Disposed || IsSpeaking && DialogueRunner.CurrentNodeName == node)
            return false;
        Silence();
        OnScriptStarted();
        return DialogueRunner.StartDialogue(node);
    }

    /// <summary>The last words stay on the page.</summary>
    public override void OnDialogueComplete()
    {
        ResetPropertiesOnComplete();
        if (lines.CurrentSubLine.CurrentLine is { } last)
            lines.ShowTextImmediately(last);
    }

    private void Silence()
    {
        if (!IsSpeaking)
            return;
        DialogueRunner.Stop();
        audioController.StopVoice();
    }
}
