namespace Nightlore;

/// <summary>A state that plays one animation for a while. Animations end in `_nw` when seen from behind, otherwise in `_sw`.</summary>
public abstract class CampusBoyTimedState(string move, ChibiVoiceTiming timing, float shortestWithLine) : CampusTimedState
{
    public override void Start()
    {
        Actor.SetDirection(Direction);
        Actor.Play(move + (IsNorth ? "_nw" : "_sw"), loops: true);
        if (IdleTime >= shortestWithLine)
            Actor.SetTextBubble(timing);
    }
}

public sealed class CampusBoyIdleState() : CampusBoyTimedState("idle", ChibiVoiceTiming.CampusIdle, 0);

public sealed class CampusBoySitIdleState() : CampusBoyTimedState("sitidle", ChibiVoiceTiming.CampusSitIdle, 1);

/// <summary>A state that ends when its animation has played once.</summary>
public abstract class CampusBoyOnceState(string move) : CampusActorState
{
    public override void Start()
    {
        Actor.SetDirection(Direction);
        FinishAfter(Actor.Play(move + (IsNorth ? "_nw" : "_sw"), loops: false));
    }
}

public sealed class CampusBoySitState() : CampusBoyOnceState("sit");

public sealed class CampusBoySitReportState() : CampusBoyOnceState("sitreport");

public sealed class CampusBoyStandState() : CampusBoyOnceState("stand");

/// <summary>Drinks, reads, dozes or idles at the desk, each character in its own way.</summary>
public sealed class CampusBoyFreeMotionState : CampusActorState
{
    private static readonly (string Move, ChibiVoiceTiming Timing)[] motions =
    [
        ("sitdrink", ChibiVoiceTiming.None), ("sitread", ChibiVoiceTiming.CampusSitRead), ("sitsleep", ChibiVoiceTiming.None),
        ("uniquesabori", ChibiVoiceTiming.CampusUniqueSabori),
    ];

    public override void Start()
    {
        var (move, timing) = motions[Actor.Host.Random.Next(motions.Length)];
        Actor.SetDirection(Direction);
        FinishAfter(Actor.Play(move + (IsNorth ? "_nw" : "_sw"), loops: false));
        Actor.SetTextBubble(timing);
    }
}

/// <summary>Takes a book from the shelf, reads it there and puts it back.</summary>
public sealed class CampusBoyBookState : CampusActorState
{
    private bool isReading;

    public float ReadTime { get; set; }

    public override void Start()
    {
        Actor.SetDirection(ActorDirection.SW);
        Actor.Play("pickbook_sw", loops: false).Ended += () =>
        {
            if (Actor.CurrentState != this)
                return;
            isReading = true;
            Actor.Play("read_sw", loops: true);
            Actor.SetTextBubble(ChibiVoiceTiming.CampusRead);
        };
    }

    public override void Update()
    {
        base.Update();
        if (!isReading || ReadTime <= 0)
            return;
        ReadTime -= Actor.Host.Time.Delta;
        if (ReadTime <= 0)
            FinishAfter(Actor.Play("returnbook_sw", loops: false));
    }
}

public sealed class CampusBoyWalkState : CampusMovingState
{
    /// <summary>Speed of the walking animation, matched to the ground that is covered.</summary>
    private const float Haste = 1.42f;

    public override void Start()
    {
        base.Start();
        Actor.Figure.Player.Way = Actor.Campus!.WayToWalk((CampusBoy)Actor);
        Actor.SetTextBubble(ChibiVoiceTiming.CampusWalk);
    }

    protected override bool IsChange(ActorDirection direction) => (direction & ~CurrentDirection) != 0;

    protected override void Apply(ActorDirection direction)
    {
        if ((direction & ActorDirection.S) != 0)
            Actor.Play("walk_sw", loops: true).Speed = Haste;
        else if ((direction & ActorDirection.N) != 0)
            Actor.Play("walk_nw", loops: true).Speed = Haste;
        Actor.SetDirection(direction);
    }
}
