using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// The runner. After an early or late tap, it changes its speed a little until it is level with the song again.
/// If it has left the road, it hurries to be back by the next note.
/// </summary>
public sealed class RhythmActor
{
    private const float Hurry = 0.02f;

    /// <summary>Least time for the way back to the road, in samples.</summary>
    private const int ShortestReturn = 11_000;

    private SkeletonAnimation? figure;
    private float jumped;
    private float rise;
    private float fall;

    public Vector2 Position { get; set; }
    public float Turn { get; set; }
    public float Scale { get; set; } = 1;

    /// <summary>Distance by which the song is ahead of the runner, in samples.</summary>
    public float SampleOffsetTotal { get; set; }
    public bool IsPaused { get; private set; }
    public bool LeavesTrail { get; set; }
    public Vector2 Up => RhythmNote.UpOf(Turn);

    /// <summary>The figure that is seen running.</summary>
    public SkeletonAnimation? Figure
    {
        get => figure;
        set
        {
            figure = value;
            SetAnimationIdle();
        }
    }

    public void SetAnimationRun() => figure?.Play("run", loops: true, mixSeconds: 0.1f);

    public void SetAnimationIdle() => figure?.Play("idle", loops: true, mixSeconds: 0.1f);

    public void Pause() => SetPaused(true);

    public void Resume() => SetPaused(false);

    /// <param name="target">A place on the present part of the road.</param>
    /// <param name="left">Samples until the next note.</param>
    public void DoMovement(int samples, Vector2 target, int left)
    {
        var up = Up;
        var way = target - Position;
        var aside = (up.X * way.Y - up.Y * way.X) / RhythmChart.Speed;
        Position += new Vector2(-up.Y, up.X) * (MakeUp(aside, samples, left) * RhythmChart.Speed);
        var made = MakeUp(SampleOffsetTotal, samples, left);
        Position += up * ((samples + made) * RhythmChart.Speed);
        SampleOffsetTotal -= made;
    }

    /// <param name="now">The song's position on the road behind the note.</param>
    public void OnNoteTap(NoteAction action, (Vector2 Position, float Turn) now)
    {
        if (action == NoteAction.Jump)
            Jump();
        Turn = now.Turn;
        SampleOffsetTotal = Vector2.Dot(now.Position - Position, Up) / RhythmChart.Speed;
    }

    /// <summary>Plays a jump: the figure grows and shrinks again. A pause holds it in the air.</summary>
    public void DoJumpScaling(float seconds)
    {
        if (IsPaused || rise + fall == 0)
            return;
        jumped += seconds;
        Scale = jumped < rise ? 1 + 0.5f * jumped / rise : 1.5f - 0.5f * Math.Min(1, (jumped - rise) / fall);
        if (jumped < rise + fall)
            return;
        EndJump();
        LeavesTrail = true;
    }

    public void StandAt((Vector2 Position, float Turn) place)
    {
        (Position, Turn) = place;
        SampleOffsetTotal = 0;
        EndJump();
        LeavesTrail = false;
    }

    /// <summary>The part of a distance that is made up in this frame.</summary>
    private static float MakeUp(float distance, int samples, int left)
    {
        var offRoad = Math.Abs(distance) - RhythmRoad.HalfWidth / RhythmChart.Speed;
        var most = samples * Math.Max(Hurry, offRoad / Math.Max(left, ShortestReturn));
        return Math.Clamp(distance, -most, most);
    }

    private void Jump()
    {
        LeavesTrail = false;
        (jumped, rise, fall, Scale) = (0, 0.2f, 0.25f, 1);
        figure?.Play("jumpIN", mixSeconds: 0.05f);
        figure?.Queue("jumpOUT");
        figure?.Queue("run", loops: true, mixSeconds: 0.1f);
    }

    private void EndJump() => (rise, fall, Scale) = (0, 0, 1);

    private void SetPaused(bool paused)
    {
        IsPaused = paused;
        if (figure is not null)
            figure.Speed = paused ? 0 : 1;
    }
}
