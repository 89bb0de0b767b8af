using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private readonly List<Scene> scenesUsed = [];

    /// <summary>No popup opens while the game takes itself down to start anew.</summary>
    public bool Restarting { get; private set; }

    /// <summary>Every popup is destroyed; whoever hangs on the factory goes now.</summary>
    public Action? OnCleanupForRestart { get; set; }

    public async Task CleanUpPopupsForRestartAsync()
    {
        Restarting = true;
        try
        {
            // One that leaves from inside the stack is in the queue, too.
            var entries = popupStack.Concat(pinnedPopups).Union(queuedForExit).ToArray();
            popupStack.Clear();
            pinnedPopups.Clear();
            queuedForExit.Clear();
            foreach (var entry in entries)
                DestroyAllObjectsInPopupEntry(entry);
            currentlyInPopupShowTransition = null;
            OnCleanupForRestart?.Invoke();
            if (navBarView != null)
                navBarView.SceneObject.DestroyNow();
            if (navBarPopupScope != null)
                navBarPopupScope.SceneObject.DestroyNow();
            navBarCreation = null;
            await UnloadEmptyScenesAsync();
        }
        finally
        {
            Restarting = false;
        }
    }

    private void UnloadAllEmptyScenesAndResources()
    {
        if (scenesUsed.Count > 0)
            UnloadEmptyScenesAsync().Forget();
    }

    /// <summary>What was destroyed in this frame has left its scene only in the next one.</summary>
    private async Task UnloadEmptyScenesAsync()
    {
        await Wait.EndOfFrame();
        await Wait.NextFrame();
        for (var i = scenesUsed.Count - 1; i >= 0; i--)
        {
            if (i >= scenesUsed.Count || scenesUsed[i] is not { } scene || scene.IsLoaded && scene.Roots.Count > 0)
                continue;
            scenesUsed.RemoveAt(i);
            host.Scenes.Unload(scene);
        }
    }

    /// <summary>Somebody else unloaded a popup's scene: its container scope may lie elsewhere no longer.</summary>
    private void HandleSceneUnloaded(Scene scene)
    {
        var entry = popupStack.Concat(pinnedPopups).FirstOrDefault(x => x.PopupScope != null && x.PopupScope.SceneObject.Scene == scene);
        if (entry is null)
            return;
        logger.Log(Tag, $"(Destroying popup scope, was in: {entry.PopupScope.SceneObject.Name})");
        entry.PopupScope.SceneObject.Destroy();
    }
}
