/*
 * Claims a position, runs there and rests; at a Sit position the cat also sits down, waits and
 * stands up before the goal finishes. The states are chained through their completion callbacks.
 * Finish and Interrupt both give the position back.
 */
namespace Nightlore;

/// <summary>Strolls to a place. If all places are taken, the cat stays where it is.</summary>
public sealed class CampusCatWanderGoal(CampusPosition? wanderPosition) : CampusActorGoal
{
    public override void Start()
    {
        if (wanderPosition is not { } position)
        {
            Rest();
            return;
        }
        position.AssignActor(Actor);
        Actor.SetNewState(new CampusCatRunState { TargetPosition = new(position.Transform.Position.X, position.Transform.Position.Y) }, Rest);
    }

    public override void Finish()
    {
        wanderPosition?.AssignActor(null);
        base.Finish();
    }

    public override void Interrupt() => wanderPosition?.AssignActor(null);

    private void Rest() => Actor.SetNewState(new CampusCatIdleState { IdleTime = 5, Direction = Actor.LastDirection }, () =>
    {
        // Without a position this comparison is false, so the cat just rests and finishes.
        if (wanderPosition?.PositionType == CampusPositionType.Sit)
            Sit();
        else
            Finish();
    });

    /// <summary>
    /// LastDirection is read anew at each step, so a cat that arrived facing NE sits down facing SE
    /// and stays that way.
    /// </summary>
    private void Sit() => Actor.SetNewState(new CampusCatSitState { Direction = Actor.LastDirection },
        () => Actor.SetNewState(new CampusCatSitIdleState { IdleTime = 5, Direction = Actor.LastDirection },
            () => Actor.SetNewState(new CampusCatStandState { Direction = Actor.LastDirection }, Finish)));
}
