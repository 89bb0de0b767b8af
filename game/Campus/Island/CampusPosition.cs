using Nightlore.Engine;

namespace Nightlore;

[Flags]
public enum ActorDirection
{
    None = 0,
    S = 1,
    E = 2,
    SE = S | E,
    W = 4,
    SW = S | W,
    N = 8,
    NE = N | E,
    NW = N | W,
}

[Flags]
public enum CampusActorType
{
    Boy = 1,
    Cat = 2,
}

public enum CampusPositionType
{
    Stand,
    Sit,
    Book,
    Post,
}

/// <summary>A place that one figure at a time can take.</summary>
public sealed class CampusPosition : Component
{
    [Authored] private CampusPositionType positionType;
    [Authored] private CampusActorType allowedActorType = CampusActorType.Boy;
    [Authored] private ActorDirection direction;

    /// <summary>Replaces some animations at this place; at an easel, characters paint instead of reading.</summary>
    [Authored] private string way = "";

    private CampusActor? assignedActor;

    public CampusPositionType PositionType => positionType;
    public string Way => way;
    public CampusActorType AllowedActorType => allowedActorType;

    /// <summary>The direction in which a figure looks here; `None` lets it keep its own.</summary>
    public ActorDirection Direction => direction;

    public bool IsEmpty => assignedActor == null;

    /// <summary>Gives the place to a figure; null frees it.</summary>
    public void AssignActor(CampusActor? actor)
    {
        if (IsEmpty || actor is null)
            assignedActor = actor;
    }

    public bool IsAssignedActor(CampusActor? actor) => ReferenceEquals(assignedActor, actor);
}
