namespace Nightlore.Engine;

/// <summary>The game's clocks. No frame counts for more than a tenth of a second.</summary>
public sealed class GameTime
{
    public const double LongestFrame = 0.1;

    public long Frame { get; private set; }

    /// <summary>Seconds of the last frame, scaled.</summary>
    public float Delta { get; private set; }
    public float UnscaledDelta { get; private set; }
    public double Seconds { get; private set; }
    public double UnscaledSeconds { get; private set; }

    /// <summary>1 is the usual pace, 0 stands still.</summary>
    public float Scale { get; set; } = 1;

    /// <summary>60, or 30 on weak machines.</summary>
    public int TargetFrameRate { get; set; } = 60;

    /// <param name="pace">For one frame alone.</param>
    internal void Advance(double seconds, float pace = 1)
    {
        var real = Math.Clamp(seconds, 0, LongestFrame);
        Frame++;
        UnscaledDelta = (float)real;
        Delta = (float)(real * Scale * pace);
        UnscaledSeconds += real;
        Seconds += real * Scale * pace;
    }
}
