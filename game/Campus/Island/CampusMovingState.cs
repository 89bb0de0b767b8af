using System.Numerics;

namespace Nightlore;

/// <summary>Walks to a place. Turns are shown one frame late, so that a figure doesn't flicker at corners.</summary>
public abstract class CampusMovingState : CampusActorState
{
    private const float ArrivalDistance = 0.05f;

    private bool firstDirectionChange = true;
    private ActorDirection? pending;

    public required Vector2 TargetPosition { get; init; }

    protected ActorDirection CurrentDirection { get; private set; }

    public override void Start() => Actor.SetDestination(TargetPosition);

    public override void Update()
    {
        base.Update();
        if (pending is { } turn)
        {
            pending = null;
            Apply(turn);
        }
        if (Actor.TryGetPathAgentDirection(out var direction) && IsChange(direction))
        {
            CurrentDirection = direction;
            if (firstDirectionChange)
                Apply(direction);
            else
                pending = direction;
            firstDirectionChange = false;
        }
        if (Vector2.Distance(Actor.Place, TargetPosition) >= ArrivalDistance)
            return;
        pending = null;
        Actor.SetDestination(null);
        Finish();
    }

    protected abstract bool IsChange(ActorDirection direction);

    protected abstract void Apply(ActorDirection direction);
}
