using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class GameEntryPoint
{
    /// <summary>
    /// Tears the running game down and opens the boot scene again. Each step is guarded on its own: one that fails must not leave
    /// half of the old game behind for the new one.
    /// </summary>
    public static async Task RestartGameAsync(IPopupFactory popupFactory)
    {
        if (GameLifetimeScope.FindFast() is not { Restarting: false } scope)
            return;
        scope.Restarting = true;
        var host = Host.Current;
        Log.Info("The game restarts.");

        await GuardAsync(host, "sending what was done", host.Part<UnsentWork>().FinishAsync);
        Guard("ending the stories", () => scope.Container?.ResolveOptional<IEndsBeforeRestart>()?.EndAll());
        await GuardAsync(host, "closing the popups", popupFactory.CleanUpPopupsForRestartAsync);
        Guard("resetting the messenger", host.Part<GameMessenger>().Messenger.Reset);
        List<AssetHandle> handles = [];
        Guard("collecting the assets", () => handles = scope.Container?.ResolveOptional<AssetCatalogService>()?.TakeLoadedAssets() ?? []);
        Guard("ending the services", scope.SceneObject.DestroyNow);
        Guard("emptying the scenes", () => BootScene.Replace(host, "RestartCleanup"));
        await Wait.Frames(2);
        Guard("releasing the assets", () => handles.ForEach(host.Part<AssetLibrary>().Release));
        await Wait.NextFrame();
        host.Part<MemoryTrimmer>().GiveBack();
        BootScene.Load(host);
    }

    private static void Guard(string what, Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            Log.Exception(e, $"The restart, {what}");
        }
    }

    /// <summary>
    /// Runs a step of the restart and logs its errors, so that the next step follows. If the player closes the game meanwhile, the restart ends, too.
    /// </summary>
    private static async Task GuardAsync(Host host, string what, Func<Task> step)
    {
        try
        {
            await step();
        }
        catch (Exception e) when (e is not OperationCanceledException || !host.ExitToken.IsCancellationRequested)
        {
            Log.Exception(e, $"The restart, {what}");
        }
    }
}
