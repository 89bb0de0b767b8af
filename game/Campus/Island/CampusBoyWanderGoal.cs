namespace Nightlore;

/// <summary>Goes to a place and stays a moment. If all places are taken, the character stays where it is.</summary>
public sealed class CampusBoyWanderGoal(CampusPosition? wanderPosition) : CampusBoyGoal
{
    public override void Start()
    {
        if (wanderPosition is not { } position)
        {
            Idle(3, Finish);
            return;
        }
        position.AssignActor(Actor);
        WalkTo(position, position.PositionType switch
        {
            CampusPositionType.Sit => () => Sit(position.Direction, () => SitIdle(3, position.Direction, () => StandUp(position.Direction, Finish))),
            CampusPositionType.Book => () => ReadBook(Finish),
            _ => Stand,
        });

        void Stand()
        {
            Actor.SetDirection(position.Direction);
            Idle(3, Finish);
        }
    }

    public override void Finish()
    {
        wanderPosition?.AssignActor(null);
        base.Finish();
    }

    public override void Interrupt() => wanderPosition?.AssignActor(null);
}
