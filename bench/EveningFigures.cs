using System.Diagnostics;
using Autofac;
using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures the memory that the game takes while a player opens every screen, and the longest frame after an absence.</summary>
public static class EveningFigures
{
    private const int ScreensPerLine = 25;

    public static void Run()
    {
        using var home = new SampleHome();
        Print("home");

        var pages = home.Host.Part<GalleryPages>();
        var (seen, most) = (0, 0L);
        foreach (var page in pages.Names.Where(x => pages.GroupOf(x) == "Screens").Select(pages.Create).OfType<ScreenPage>())
        {
            home.Open(page);
            most = Math.Max(most, Environment.WorkingSet);
            home.GoHome(1);
            // A story would stay open until it is read, with all its pictures and sounds.
            GameLifetimeScope.FindFast()!.Container!.Resolve<StoryEventService>().EndAll();
            if (++seen % ScreensPerLine == 0)
                Print($"after {seen} screens");
        }
        Console.WriteLine($"  {"at most",-56} {most >> 20,6} MB");
        Print("home again");
        Console.WriteLine($"  {"longest frame after five minutes away",-56} {LongestFrameAfterAbsence(home).TotalMilliseconds,6:0} ms");
    }

    private static TimeSpan LongestFrameAfterAbsence(SampleHome home)
    {
        home.Host.Suspend(true);
        for (var time = 0.0; time < 300; time += 1)
            home.Window.RunFrame(1);
        home.Host.Suspend(false);
        var longest = TimeSpan.Zero;
        for (var i = 0; i < 40; i++)
        {
            var start = Stopwatch.GetTimestamp();
            home.Window.RunFrame(SampleHome.FrameSeconds);
            longest = TimeSpan.FromTicks(Math.Max(longest.Ticks, Stopwatch.GetElapsedTime(start).Ticks));
        }
        return longest;
    }

    private static void Print(string when) =>
        Console.WriteLine(
            $"  {when,-56} {Environment.WorkingSet >> 20,6} MB, {GC.GetGCMemoryInfo().TotalCommittedBytes >> 20,4} of them the collector's, which stood in the way for {GC.GetTotalPauseDuration().TotalSeconds:0.0} s");
}
