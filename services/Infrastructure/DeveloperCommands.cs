using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The developer's console over the game, and what it can do from the start. Features add commands of their own.</summary>
public static class DeveloperCommands
{
    public static void Attach(GameLifetimeScope scope, BConsole console)
    {
        var host = scope.Host;
        console.AddCommand("game.restart", _ => GameEntryPoint.RestartGameAsync(scope.Container!.Resolve<IPopupFactory>()).Forget());
        console.AddCommand("time.normal", _ => host.Time.Scale = 1);
        console.AddCommand("time.slow", _ => host.Time.Scale = 0.2f);
        console.AddCommand("time.fast", _ => host.Time.Scale = 5);
        console.AddCommand("frames.show", _ => scope.Container!.Resolve<PopupFactory>().CreatePerformanceTrackingViewAsync().Forget());
        console.AddCommand("assets.count", _ => console.Log("Assets", $"{host.Part<AssetLibrary>().Count} in memory"));
        console.AddCommand("memory.used",
            _ => console.Log("Memory", $"{Environment.WorkingSet >> 20} MB, of them {GC.GetTotalMemory(false) >> 20} MB objects"));
        ConsoleWindow.Attach(scope.Transform, console);
    }
}
