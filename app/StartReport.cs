/*
 * Measures how long the program takes to start. TellAsync waits for two moments in turn and calls
 * Tell after each, which logs totals since the process began, so the second line includes the time
 * of the first.
 */
using System.Diagnostics;
using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore.App;

/// <summary>Logs the time from the command to the first picture and to the open game.</summary>
internal static class StartReport
{
    /// <param name="opened">Completes when the loading screen closes.</param>
    public static async Task TellAsync(Host host, Task opened)
    {
        await opened;
        Tell("The loading screen goes");
        // Waits until nothing blocks input and home is on top, fully faded in and open to presses.
        await Wait.Until(() => !host.Part<EventSystem>().Blocks.IsBlocked
            && TopScreen() is HomeCanvasView { RootCanvasGroup: { Alpha: 1, BlocksRaycasts: true } }, host.ExitToken);
        await Wait.EndOfFrame();
        Tell("Home can be pressed");
    }

    private static IVisualBase? TopScreen() => GameLifetimeScope.FindFast()?.Container?.Resolve<IPopupFactory>().GetCurrentPopup();

    public static void Tell(string what)
    {
        // StartTime is in local time, hence Now below and not UtcNow.
        using var process = Process.GetCurrentProcess();
        Log.Info(
            $"{what} after {(DateTime.Now - process.StartTime).TotalSeconds:0.00} s, with {process.TotalProcessorTime.TotalSeconds:0.00} s of the processor; {System.Runtime.JitInfo.GetCompiledMethodCount()} methods were compiled on the way.");
    }
}
