namespace Nightlore.Engine;

/// <summary>A move that is played, once or in a loop.</summary>
public sealed class FigurePlay(FigureMove? move, bool loops = false, float mixSeconds = 0, float delay = 0)
{
    /// <summary>Null leads back to rest.</summary>
    public FigureMove? Move => move;

    public float Length { get; } = move?.Length ?? 0;
    public bool Loops => loops;

    /// <summary>The seconds of the transition from the pose before.</summary>
    public float MixSeconds => mixSeconds;

    /// <summary>The seconds between the end of the move before and the start of this one.</summary>
    public float Delay => delay;

    /// <summary>The speed of the move; 0 holds the pose.</summary>
    public float Speed { get; set; } = 1;

    /// <summary>How strongly it replaces the pose of the tracks below, from 0 to 1.</summary>
    public float Weight { get; set; } = 1;

    /// <summary>The seconds since its start, which go on when a loop begins again.</summary>
    public double Time { get; internal set; }

    /// <summary>The seconds since the present run began.</summary>
    internal float TimeOfRun => (float)(loops && Length > 0 ? Time % Length : Time);

    /// <summary>Whether it has reached its end, or another move has replaced it.</summary>
    public bool IsComplete { get; internal set; }

    /// <summary>Raised at the end of each run, but not if another move has replaced it before.</summary>
    public event Action? Ended;

    internal void TellEnd() => Ended.Tell("the end of a move");
}
