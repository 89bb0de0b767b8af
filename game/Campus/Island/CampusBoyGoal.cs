namespace Nightlore;

public abstract class CampusBoyGoal : CampusActorGoal
{
    /// <summary>Seconds between two coins while a character writes.</summary>
    private const float CoinTime = 0.4f;

    protected CampusBoy Boy => (CampusBoy)Actor;

    protected void WalkTo(CampusPosition place, Action then) =>
        Actor.SetNewState(new CampusBoyWalkState { TargetPosition = new(place.Transform.Position.X, place.Transform.Position.Y) }, () =>
        {
            Actor.Figure.Player.Way = place.Way;
            then();
        });

    protected void Sit(ActorDirection direction, Action then) => Actor.SetNewState(new CampusBoySitState { Direction = direction }, then);

    protected void SitIdle(float seconds, ActorDirection direction, Action then) =>
        Actor.SetNewState(new CampusBoySitIdleState { IdleTime = seconds, Direction = direction }, then);

    protected void StandUp(ActorDirection direction, Action then) => Actor.SetNewState(new CampusBoyStandState { Direction = direction }, then);

    protected void Idle(float seconds, Action then) => Actor.SetNewState(new CampusBoyIdleState { IdleTime = seconds, Direction = Actor.LastDirection }, then);

    protected void ReadBook(Action then) => Actor.SetNewState(new CampusBoyBookState { ReadTime = 10 }, then);

    /// <summary>Plays the writing animation, while capital and experience coins rise from the desk in turn.</summary>
    protected void Write(ActorDirection direction, Action then)
    {
        var (timer, next) = (CoinTime, CoinType.Capital);
        Actor.SetNewState(new CampusBoySitReportState { Direction = direction }, then, () =>
        {
            timer -= Actor.Host.Time.Delta;
            if (timer > 0)
                return;
            timer = CoinTime;
            Boy.ShowCoin(next);
            next = next == CoinType.Capital ? CoinType.RankExp : CoinType.Capital;
        });
    }
}

/// <summary>A goal that keeps a seat until it ends.</summary>
public abstract class CampusBoySeatGoal : CampusBoyGoal
{
    public required CampusPosition SitPosition { get; init; }

    /// <summary>The direction to sit in: the seat's own, or the one the character came with.</summary>
    protected ActorDirection SitDirection => SitPosition.Direction != ActorDirection.None ? SitPosition.Direction : Actor.LastDirection;

    public override void Start() => SitPosition.AssignActor(Actor);

    public override void Finish()
    {
        SitPosition.AssignActor(null);
        base.Finish();
    }

    public override void Interrupt()
    {
        SitPosition.AssignActor(null);
        base.Interrupt();
    }
}

/// <summary>Returns to a free seat when the class is called back.</summary>
public sealed class CampusBoyRecallGoal : CampusBoySeatGoal
{
    public override void Start()
    {
        base.Start();
        WalkTo(SitPosition, () => Sit(SitPosition.Direction, () => SitIdle(0, SitPosition.Direction, Finish)));
    }
}

/// <summary>Goes on writing until all the others are back.</summary>
public sealed class CampusBoyWaitingWritingTeamReportGoal : CampusBoySeatGoal
{
    public override void Start()
    {
        base.Start();
        Write(SitDirection, () =>
        {
            Boy.AddReport();
            SitIdle(0.5f, SitDirection, Finish);
        });
    }
}

/// <summary>Sits and waits until all the others are back.</summary>
public sealed class CampusBoyWaitingIdleTeamReportGoal : CampusBoySeatGoal
{
    public override void Start()
    {
        base.Start();
        SitIdle(5, SitPosition.Direction, Finish);
    }
}

/// <summary>The whole class writes one report.</summary>
public sealed class CampusBoyTeamReportGoal : CampusBoySeatGoal
{
    public override void Start()
    {
        base.Start();

        // They stay turned to where they sit: a character who looks away would swing round for the report.
        var direction = SitDirection;
        Write(direction, () =>
        {
            Boy.FillReports();
            SitIdle(3, direction, () => Actor.SetNewState(new CampusBoyFreeMotionState { Direction = direction }, () => StandUp(direction, Finish)));
        });
    }
}
