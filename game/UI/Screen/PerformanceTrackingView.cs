/*
 * Counts frames and adds up their time until a second is full, then writes the averages to two
 * labels and starts again. 30 frames in 1.2 seconds give 25.00 frames per second in avgFrameTime
 * and 40.00 ms per frame in avgCPUTime. A missing label is skipped.
 */
using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows developers how many frames a second has, and how long they take.</summary>
public sealed class PerformanceTrackingView : UICanvasView<EmptyViewModel>
{
    private const float SampleSeconds = 1;

    [Authored] private Label? avgFrameTime;
    [Authored] private Label? avgCPUTime;
    private float duration;
    private int frames;

    public override ViewTransitionType TransitionType => ViewTransitionType.None;

    protected override void OnUpdate()
    {
        frames++;
        // Unscaled, so that slowed or paused game time doesn't distort the figures.
        duration += Host.Time.UnscaledDelta;
        if (duration < SampleSeconds)
            return;
        if (avgFrameTime != null)
            avgFrameTime.Text = (frames / duration).ToString("00.00", CultureInfo.InvariantCulture);
        if (avgCPUTime != null)
            avgCPUTime.Text = (duration / frames * 1000).ToString("F2", CultureInfo.InvariantCulture) + " ms";
        (duration, frames) = (0, 0);
    }
}
