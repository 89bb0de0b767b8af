using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets the companions on offer speak: one story with a node for each. Showing the next companion interrupts the one before.</summary>
public sealed class CharacterSelectionPresenter : CharacterStagePresenter
{
    private const string Script = "CharacterSelect";
    private const float FadeSeconds = 0.3f;

    private DialogueScriptPlaybackLineView lines = null!;

    public async Task BuildAsync(DialogueScriptPlaybackLineView lineView, SceneObject scene)
    {
        lines = lineView;
        await BuildStageAsync(lineView, scene);
        if (Disposed)
            return;
        await LoadProjectByAddressAsync(Script);
        if (!Disposed)
            await StoryEventService.PreloadAllResources(Resources, Headers!);
    }

    /// <summary>Shows a companion, who then speaks.</summary>
    public async Task ShowAsync(string character, string model)
    {
        if (!Disposed && await SetOnStageAsync(character, model, FadeSeconds))
            StartScriptAtNode(character);
    }

    public override void OnDialogueComplete()
    {
        lines.EndLineView(null);
        base.OnDialogueComplete();
    }

    /// <returns>False when this node is being played already.</returns>
    public bool StartScriptAtNode(string node)
    {
        if (Disposed || IsSpeaking && DialogueRunner.CurrentNodeName == node)
            return false;
        StopScript();
        OnScriptStarted();
        return DialogueRunner.StartDialogue(node);
    }
}
