using Nightlore.Engine;

namespace Nightlore.Bench;

/// <summary>Measures the longest frame while a screen opens, for the first time and again after a minute elsewhere, by processor time.</summary>
public static class OpeningFigures
{
    private const double AbsenceSeconds = 60;

    private static readonly string[] Screens = ["Campus", "Battle", "Arena", "Training", "War"];

    public static void Run()
    {
        using var home = new SampleHome();
        home.Show(Task.CompletedTask);
        foreach (var page in Screens.Select(home.Host.Part<GalleryPages>().Create).OfType<ScreenPage>())
        {
            var first = home.Open(page);
            home.GoHome();
            LeaveAlone(home.Window);
            var again = home.Open(page);
            LeaveAlone(home.Window);
            Console.WriteLine($"  {page.Route,-20} {Text(first)} at first {Text(again)} again {Text(home.GoHome())} back home");
        }
    }

    private static string Text(TimeSpan time) => $"{time.TotalMilliseconds,5:0} ms";

    /// <summary>Runs the game until hidden pictures have been unloaded.</summary>
    private static void LeaveAlone(GameWindow window)
    {
        for (var time = 0.0; time < AbsenceSeconds; time++)
            window.RunFrame(1);
    }
}
