/*
 * Keeps the latest scene a story reached in a single entry of the local save, and offers to begin
 * there. ChooseSceneAsync asks and sets the start node, so it has to finish before the script
 * starts; from then on RememberScene updates the entry, and OnDialogueComplete erases it.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Whoever closed the game in the middle of a story may go on with the latest scene.</summary>
public partial class NLStoryEventPresenter
{
    private const string SceneKey = "StoryEvent.Scene";
    private const string SceneQuestion = "StoryScene";
    private const string SceneQuestionConfirm = SceneQuestion + "Confirm";
    private const string SceneQuestionCancel = SceneQuestion + "Cancel";

    /// <summary>The story and its node; none when it was told to its end.</summary>
    private string? LeftScene
    {
        get => playerDataService.LocalSaveData?.GetCustomString(SceneKey, null);
        set
        {
            // An unchanged value is not written again.
            if (playerDataService.LocalSaveData is not { } save || value == LeftScene)
                return;
            if (value is null)
                save.EraseCustomString(SceneKey);
            else
                save.SetCustomString(SceneKey, value);
            playerDataService.SaveLocalData().Forget();
        }
    }

    public override void OnDialogueComplete()
    {
        // The empty node leaves the prefix "address/", so only this story's mark is erased: "a1/"
        // doesn't match "a12/Intro".
        if (LeftScene?.StartsWith(PlaceOf(""), StringComparison.Ordinal) == true)
            LeftScene = null;
        base.OnDialogueComplete();
    }

    private async Task ChooseSceneAsync()
    {
        if (Headers is not StoryEventScriptHeaders { Project: { } program } script)
            return;
        DialogueRunner.OnNodeStart += RememberScene;
        // With no mark, or one from another story, no node matches and the question isn't asked.
        if (program.Nodes.FirstOrDefault(x => x.IsScene && PlaceOf(x.Name) == LeftScene) is { } scene
            && await PopupFactory.ShowConfirmationPopupOnTopForKeyAsync(SceneQuestion, SceneQuestionConfirm, SceneQuestionCancel))
            script.StartNode = scene.Name;
    }

    private void RememberScene(string node)
    {
        if (DialogueRunner.ScriptProject?.FindNode(node) is { IsScene: true })
            LeftScene = PlaceOf(node);
    }

    private string PlaceOf(string node) => $"{Headers!.Address}/{node}";
}
