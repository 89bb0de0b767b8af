/*
 * Runs a classroom's cat as a loop of goals: when one ends, NotifyCurrentGoalFinished picks the
 * next, a letter run if the built classroom's reports are full, otherwise a stroll. The goals
 * chain the small states below, which turn the cat and play its clips. Clips are drawn for one
 * side, so SetDirection mirrors them for the other. Initialize must hand over the classroom before
 * the first goal finishes.
 */
namespace Nightlore;

/// <summary>A classroom's cat. It strolls about, and carries the reports to the post box once there are enough of them.</summary>
public sealed class CampusCat : CampusActor
{
    private CampusClassroomController assignedClassroom = null!;

    public void Initialize(CampusController campus, CampusClassroomController classroom)
    {
        Initialize(campus);
        assignedClassroom = classroom;
    }

    /// <summary>Takes all reports from the tray at once.</summary>
    public void EmptyReports() => assignedClassroom.EmptyReports();

    public override bool TryGetPathAgentDirection(out ActorDirection direction)
    {
        direction = ActorDirection.None;
        if (!TryGetHeading(out var heading))
            return false;
        // Headings count in degrees from east through north, and upper bounds are included: 22.5
        // is still E, 30 is NE. The first arm joins both ends of the circle, so 350 is E too,
        // while exactly 337.5 falls through to SE.
        direction = heading switch
        {
            <= 22.5f or > 337.5f => ActorDirection.E,
            <= 67.5f => ActorDirection.NE,
            <= 112.5f => ActorDirection.N,
            <= 157.5f => ActorDirection.NW,
            <= 202.5f => ActorDirection.W,
            <= 247.5f => ActorDirection.SW,
            <= 292.5f => ActorDirection.S,
            _ => ActorDirection.SE,
        };
        return true;
    }

    /// <summary>Turns the cat. From behind, cats are drawn looking right, otherwise left.</summary>
    public override void SetDirection(ActorDirection direction)
    {
        if (direction == ActorDirection.None)
            return;
        LastDirection = direction;
        var isNorth = (direction & ActorDirection.N) != 0;
        // NW mirrors the back view and SE the front view. Plain N or S has no side, so the cat
        // keeps its former turn, though LastDirection has changed.
        if ((direction & ActorDirection.W) != 0)
            Turn(isNorth ? 180 : 0);
        else if ((direction & ActorDirection.E) != 0)
            Turn(isNorth ? 0 : 180);
    }

    protected override void OnStarted()
    {
        Agent.TurningSpeed = 1080;
        Wander();
    }

    protected override void NotifyCurrentGoalFinished()
    {
        // Checked when a goal finishes, so a tray that fills up doesn't by itself break off a
        // stroll.
        if (assignedClassroom.IsBuilt && assignedClassroom.ReportsFull)
            SetGoal(new CampusCatLetterGoal(assignedClassroom.CatRetrievePosition, Campus!.CatPostPosition));
        else
            Wander();
    }

    private void Wander() => SetGoal(new CampusCatWanderGoal(Campus!.GetOpenPosition(CampusActorType.Cat)));
}

public sealed class CampusCatIdleState : CampusTimedState
{
    public bool HasLetter { get; init; }

    public override void Start()
    {
        Actor.SetDirection(Direction);
        // North is tested first, so a cat seen from behind shows no letter even when it has one.
        Actor.Play(IsNorth ? "idle_ne" : HasLetter ? "idleletter_sw" : "idle_sw", loops: true);
    }
}

/// <summary>Sits facing the player.</summary>
public sealed class CampusCatSitIdleState : CampusTimedState
{
    public override void Start()
    {
        // Swaps N for S and keeps the side, so NE and plain E both become SE, which fits the
        // front-view clip.
        Actor.SetDirection(Direction = Direction & ~ActorDirection.N | ActorDirection.S);
        Actor.Play("sitidle_sw", loops: true);
    }
}

/// <summary>
/// Plays a clip once and finishes after the time Play returns. With facesUs the direction is
/// brought to the front first, because those clips are front views; otherwise the given direction
/// stays.
/// </summary>
public abstract class CampusCatOnceState(string move, bool facesUs) : CampusActorState
{
    public override void Start()
    {
        if (facesUs)
            Direction = Direction & ~ActorDirection.N | ActorDirection.S;
        Actor.SetDirection(Direction);
        FinishAfter(Actor.Play(move, loops: false));
    }
}

public sealed class CampusCatSitState() : CampusCatOnceState("sit_sw", facesUs: true);

public sealed class CampusCatStandState() : CampusCatOnceState("stand_sw", facesUs: true);

public sealed class CampusCatRetrieveState() : CampusCatOnceState("retrieve_ne", facesUs: false);

public sealed class CampusCatPostState() : CampusCatOnceState("post_ne", facesUs: false);

public sealed class CampusCatRunState : CampusMovingState
{
    public bool HasLetter { get; init; }

    protected override bool IsChange(ActorDirection direction) => direction != CurrentDirection;

    protected override void Apply(ActorDirection direction)
    {
        // With a letter, SW gives runletter_sw, N gives run_n because the back hides the letter,
        // and E gives runletter_w, which SetDirection then mirrors.
        var run = HasLetter && (direction & ActorDirection.N) == 0 ? "runletter" : "run";
        var isAside = (direction & (ActorDirection.E | ActorDirection.W)) != 0;
        var seen = (direction & (ActorDirection.S | ActorDirection.N)) switch
        {
            ActorDirection.S => isAside ? "_sw" : "_s",
            ActorDirection.N => isAside ? "_ne" : "_n",
            _ => "_w",
        };
        Actor.Play(run + seen, loops: true);
        Actor.SetDirection(direction);
    }
}
