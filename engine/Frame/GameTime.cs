namespace Nightlore.Engine;

/// <summary>The game's clocks. No frame counts for more than a tenth of a second.</summary>
public sealed class GameTime
{
    public const double LongestFrame = 0.1;

    public long Frame { get; private set; }

    /// <summary>The seconds of the last frame in the game's time, which <see cref="Scale"/> changes.</summary>
    public float Delta { get; private set; }
    public float UnscaledDelta { get; private set; }
    public double Seconds { get; private set; }
    public double UnscaledSeconds { get; private set; }

    /// <summary>The pace of the game's time: 1 is the usual one, 0 stands still.</summary>
    public float Scale { get; set; } = 1;

    /// <summary>Frames per second: 60, or 30 on weak machines.</summary>
    public int TargetFrameRate { get; set; } = 60;

    /// <param name="pace">Another factor for the game's time, in this frame alone.</param>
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
