namespace Nightlore.Engine;

/// <summary>One playing of a move.</summary>
public sealed class FigurePlay(FigureMove? move, bool loops = false, float mixSeconds = 0, float delay = 0)
{
    /// <summary>None leads back to rest.</summary>
    public FigureMove? Move => move;

    public float Length { get; } = move?.Length ?? 0;
    public bool Loops => loops;

    /// <summary>How long it takes to go over from the pose before.</summary>
    public float MixSeconds => mixSeconds;

    /// <summary>Seconds between the end of the one before and its start.</summary>
    public float Delay => delay;

    /// <summary>0 holds the pose.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>How much it counts over the tracks below.</summary>
    public float Weight { get; set; } = 1;

    /// <summary>Seconds since its start, on and on.</summary>
    public float Time { get; internal set; }

    /// <summary>It has reached its end, or another move took its place.</summary>
    public bool IsComplete { get; internal set; }

    /// <summary>Called at the end of each run, but not when another move replaced it before.</summary>
    public event Action? Ended;

    internal void TellEnd() => Ended.Tell("the end of a move");
}
