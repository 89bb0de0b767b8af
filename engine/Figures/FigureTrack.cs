namespace Nightlore.Engine;

/// <summary>A queue of moves, and the pose that results from it. The last element of a pose belongs to the whole figure.</summary>
internal sealed class FigureTrack(int size, bool isLowest)
{
    private readonly List<FigurePlay> waiting = [];
    private readonly BonePose[] pose = new BonePose[size];
    private readonly float[] strength = new float[size];
    private readonly BonePose[] former = new BonePose[size];
    private readonly float[] formerStrength = new float[size];
    private float mixed;

    /// <summary>The time of the current move at which the next one begins.</summary>
    private double nextAt;

    public FigurePlay Current { get; private set; } = new(null);

    public void Start(FigurePlay play)
    {
        waiting.Clear();
        Enter(play);
    }

    public void Add(FigurePlay play)
    {
        waiting.Add(play);
        if (waiting.Count == 1)
            nextAt = EndOfRun(Current) + play.Delay;
    }

    public void Advance(float seconds)
    {
        mixed += seconds;
        var play = Current;
        var before = play.Time;
        play.Time += seconds * play.Speed;
        if (HasEnded(play, before))
        {
            play.IsComplete |= !play.Loops;
            play.TellEnd();
        }
        if (play != Current || waiting.Count == 0 || play.Time < nextAt)
            return;
        var late = play.Time - nextAt;
        var next = waiting[0];
        waiting.RemoveAt(0);
        Enter(next);
        next.Time = late;
        if (waiting.Count > 0)
            nextAt = EndOfRun(next) + waiting[0].Delay;
    }

    /// <summary>Mixes this track's pose into that of the tracks below.</summary>
    public void Apply(Skeleton figure, BonePose[] result)
    {
        var move = Current.Move;
        var time = Current.TimeOfRun;
        var mix = Current.MixSeconds > 0 ? Math.Clamp(mixed / Current.MixSeconds, 0, 1) : 1;
        for (var i = 0; i < pose.Length; i++)
        {
            var moves = move?.Of(i < figure.Bones.Count ? figure.Bones[i].Name : FigureMoves.Whole);
            var now = moves?.At(time) ?? BonePose.Rest;
            var (old, young) = (formerStrength[i] * (1 - mix), moves is not null || isLowest ? mix : 0);
            strength[i] = old + young;
            pose[i] = strength[i] > 0 ? BonePose.Lerp(former[i], now, young / strength[i]) : now;
            result[i] = BonePose.Lerp(result[i], pose[i], strength[i] * Math.Clamp(Current.Weight, 0, 1));
        }
    }

    private void Enter(FigurePlay play)
    {
        Current.IsComplete = true;
        pose.CopyTo(former, 0);
        strength.CopyTo(formerStrength, 0);
        mixed = 0;
        Current = play;
    }

    private static bool HasEnded(FigurePlay play, double before)
    {
        if (play.Length <= 0)
            return !play.Loops && !play.IsComplete;
        return play.Loops ? Math.Floor(play.Time / play.Length) > Math.Floor(before / play.Length) : !play.IsComplete && play.Time >= play.Length;
    }

    private static double EndOfRun(FigurePlay play)
    {
        if (play.Length <= 0)
            return play.Time;
        return play.Loops ? (Math.Floor(play.Time / play.Length) + 1) * play.Length : play.Length;
    }
}
