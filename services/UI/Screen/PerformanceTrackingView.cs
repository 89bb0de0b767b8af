using System.Diagnostics;
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows developers how many frames a second has, and how long the game works and paints in each.</summary>
public sealed class PerformanceTrackingView : UICanvasView<EmptyViewModel>
{
    private const float SampleSeconds = 1;

    [Authored] private Label? avgFrameTime;
    [Authored] private Label? avgCPUTime;
    [Authored] private Label? avgGPUTime;

    private readonly List<IDisposable> marks = [];
    private float duration;
    private int frames;
    private long last;
    private TimeSpan working;
    private TimeSpan painting;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        last = Stopwatch.GetTimestamp();
        marks.Add(Host.On(FrameStep.Input, () => last = Stopwatch.GetTimestamp()));
        marks.Add(Host.On(FrameStep.Layout, () => working += SinceLast()));
        marks.Add(Host.On(FrameStep.Draw, () => painting += SinceLast()));
    }

    protected override void OnDisabled()
    {
        marks.ForEach(static x => x.Dispose());
        marks.Clear();
        base.OnDisabled();
    }

    protected override void OnUpdate()
    {
        frames++;
        duration += Host.Time.UnscaledDelta;
        if (duration <= SampleSeconds)
            return;
        Show(avgFrameTime, (frames / duration).ToString("00.00", CultureInfo.InvariantCulture));
        Show(avgCPUTime, PerFrame(working));
        Show(avgGPUTime, PerFrame(painting));
        (duration, frames, working, painting) = (0, 0, default, default);
    }

    private TimeSpan SinceLast()
    {
        var (from, now) = (last, Stopwatch.GetTimestamp());
        last = now;
        return Stopwatch.GetElapsedTime(from, now);
    }

    private string PerFrame(TimeSpan time) => (time.TotalMilliseconds / frames).ToString("F2", CultureInfo.InvariantCulture) + " ms";

    private static void Show(Label? readout, string text)
    {
        if (readout != null)
            readout.Text = text;
    }
}
