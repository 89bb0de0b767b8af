using Nightlore.Engine;

namespace Nightlore;

public sealed partial class PopupFactory
{
    private readonly List<Scene> scenesUsed = [];

    /// <summary>The game restarts: no popup can be opened.</summary>
    public bool Restarting { get; private set; }

    /// <summary>All popups are destroyed: what belongs to the factory, such as the HUD, ends now.</summary>
    public Action? OnCleanupForRestart { get; set; }

    public async Task CleanUpPopupsForRestartAsync()
    {
        Restarting = true;
        try
        {
            // A view that closes inside the stack is in both lists.
            var entries = stack.Entries.Concat(stack.Pinned).Union(stack.QueuedForExit).ToArray();
            stack.Entries.Clear();
            stack.Pinned.Clear();
            stack.QueuedForExit.Clear();
            foreach (var entry in entries)
                DestroyAllObjectsInPopupEntry(entry);
            currentlyInPopupShowTransition = null;
            OnCleanupForRestart?.Invoke();
            navigationBar.Destroy();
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

    /// <summary>Waits for the next frame, since destroyed objects leave their scene at the end of this one.</summary>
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

    /// <summary>When other code unloads a popup's scene, its container scope ends, too.</summary>
    private void HandleSceneUnloaded(Scene scene)
    {
        var entry = stack.Entries.Concat(stack.Pinned).FirstOrDefault(x => x.PopupScope != null && x.PopupScope.SceneObject.Scene == scene);
        if (entry is null)
            return;
        logger.Log(Tag, $"(Destroying popup scope, was in: {entry.PopupScope.SceneObject.Name})");
        entry.PopupScope.SceneObject.Destroy();
    }
}
