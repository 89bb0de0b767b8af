using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// A person or animal that moves about the campus on its own. A goal is a purpose of several steps, a state is one step; when a state ends, the goal
/// chooses the next.
/// </summary>
public abstract class CampusActor : Component
{
    /// <summary>Distance beyond which the drawing order isn't compared.</summary>
    private const float SortingDistance = 30;

    /// <summary>How far a heading must differ from the current direction before the figure turns, in degrees.</summary>
    private const float TurnThreshold = 18;

    private SkeletonRenderer? figure;
    private WayAgent? agent;
    private int order;
    private string move = "";

    public CampusController? Campus { get; protected set; }
    public CampusActorGoal? CurrentGoal { get; set; }
    public CampusActorState? CurrentState { get; private set; }

    /// <summary>The building on whose floor the figure stands, if any.</summary>
    public CampusBuildingController? InsideRoom { get; private set; }

    public ActorDirection LastDirection { get; protected set; } = ActorDirection.SW;

    public Vector2 Place => new(Transform.Position.X, Transform.Position.Y);

    public SkeletonRenderer Figure => figure ??= GetComponent<SkeletonRenderer>() ?? throw new InvalidOperationException($"{Name} has no figure.");

    protected WayAgent Agent => agent ??= GetComponent<WayAgent>() ?? throw new InvalidOperationException($"{Name} can't walk: it has no agent.");

    public virtual void Initialize(CampusController campus) => Campus = campus;

    /// <summary>Replaces the current state without finishing it.</summary>
    public void SetNewState(CampusActorState state, Action? onFinish = null, Action? onUpdate = null)
    {
        (state.Actor, state.OnFinish, state.OnUpdate) = (this, onFinish, onUpdate);
        CurrentState = state;
        state.Start();
    }

    public void SetGoal(CampusActorGoal goal)
    {
        if (CurrentGoal is { Finished: false } former)
            former.Interrupt();
        CurrentGoal = goal;
        (goal.Actor, goal.OnFinish) = (this, NotifyCurrentGoalFinished);
        goal.Start();
    }

    /// <summary>Walks to this place; null stops the walk.</summary>
    public void SetDestination(Vector2? to)
    {
        Agent.CanMove = to is not null;
        if (to is not { } destination)
            return;
        Transform.Position = Transform.Position with { Z = 0 };
        Agent.Destination = destination;
        Agent.SearchPath();
    }

    /// <summary>Finds a new path, for a figure that was moved by hand.</summary>
    public void ForceSearchPath()
    {
        InsideRoom = null;
        Agent.SearchPath();
    }

    /// <summary>Varies the speed of the animations a little, so that a class doesn't write in step.</summary>
    protected void FindOwnPace()
    {
        var pace = 0.86f + Host.Random.NextSingle() * 0.28f;
        Agent.Speed *= pace;
        Figure.Player.Speed = pace;
    }

    /// <summary>Blends into this animation. One that already loops is not started again.</summary>
    public FigurePlay Play(string name, bool loops)
    {
        if (loops && move == name)
            return Figure.Player.Current;
        move = loops ? name : "";
        return Figure.Player.Play(name, loops, 0.16f);
    }

    /// <summary>Gets the direction in which the figure walks; false while it stands.</summary>
    public virtual bool TryGetPathAgentDirection(out ActorDirection direction)
    {
        direction = ActorDirection.None;
        if (!TryGetHeading(out var heading))
            return false;
        direction = heading switch
        {
            > 0 and <= 90 => ActorDirection.NE,
            > 90 and <= 180 => ActorDirection.NW,
            > 180 and <= 270 => ActorDirection.SW,
            _ => ActorDirection.SE,
        };
        if (direction != LastDirection && MathF.Abs(MathF.IEEERemainder(heading - GetDirectionAngle(LastDirection), 360)) < TurnThreshold)
            direction = LastDirection;
        return true;
    }

    /// <summary>The angle in degrees, counter-clockwise from the right.</summary>
    public static float GetDirectionAngle(ActorDirection direction) => direction switch
    {
        ActorDirection.S => 270,
        ActorDirection.SE => 315,
        ActorDirection.W => 180,
        ActorDirection.SW => 225,
        ActorDirection.N => 90,
        ActorDirection.NE => 45,
        ActorDirection.NW => 135,
        _ => 0,
    };

    /// <summary>Turns the figure. All are drawn looking west and are mirrored to look east.</summary>
    public virtual void SetDirection(ActorDirection direction)
    {
        if (direction == ActorDirection.None)
            return;
        LastDirection = direction;
        if ((direction & ActorDirection.W) != 0)
            Turn(0);
        else if ((direction & ActorDirection.E) != 0)
            Turn(180);
    }

    public virtual void SetTextBubble(ChibiVoiceTiming timing) { }

    protected virtual void NotifyCurrentGoalFinished() { }

    protected virtual void SetSpriteLayer(int value) => Figure.SortingOrder = value;

    protected bool TryGetHeading(out float degrees)
    {
        var velocity = Agent.CanMove ? Agent.DesiredVelocity : Vector2.Zero;
        degrees = (MathF.Atan2(velocity.Y, velocity.X) * 180 / MathF.PI + 360) % 360;
        return velocity.LengthSquared() >= 1e-10f;
    }

    protected void Turn(float degrees)
    {
        if (MathF.Abs(MathF.IEEERemainder(Transform.LocalEulerAngles.Y - degrees, 360)) > 1)
            Transform.LocalEulerAngles = new(0, degrees, 0);
    }

    protected override void OnUpdate()
    {
        CurrentState?.Update();
        SetActorLayering();
        if (Transform.Position.Z != Transform.Position.Y)
            Transform.Position = Transform.Position with { Z = Transform.Position.Y };
    }

    protected override void OnDestroyed() => CurrentState?.OnDestroy();

    /// <summary>Sorts the figure between the things around it by their places on the ground. Without a campus nothing is sorted.</summary>
    protected void SetActorLayering()
    {
        if (Campus is null)
            return;
        if (InsideRoom is { } room)
        {
            for (var i = 0; i < room.Furniture.Count; i++)
            {
                var furniture = room.Furniture[i];
                order = furniture.RelativePosition(Place) < 0 ? Math.Max(order, furniture.SortingOrder + 1) : Math.Min(order, furniture.SortingOrder);
            }
        }
        else
        {
            order = 0;
        }
        for (var i = 0; i < Campus.IsometricTransforms.Count; i++)
            UpdateSortForRelativePositionOfIsometricTransform(Campus.IsometricTransforms[i]);
        for (var i = 0; i < Campus.ActiveBuildings.Count; i++)
        {
            if (Campus.ActiveBuildings[i].ShouldSortActors)
                UpdateSortForRelativePositionOfRoom(Campus.ActiveBuildings[i]);
        }
        ApplyLayer();
    }

    protected void UpdateSortForRelativePositionOfIsometricTransform(IsometricTransform thing)
    {
        if (InsideRoom is not null || IsFar(thing.Transform))
            return;
        var relative = thing.RelativePosition(Place);
        if (relative < 0)
            order = Math.Max(order, thing.SortingOrder + 1);
        else if (relative > 0)
            order = Math.Min(order, thing.SortingOrder);
    }

    protected virtual void UpdateSortForRelativePositionOfRoom(CampusBuildingController room)
    {
        if (InsideRoom is not null && InsideRoom != room || IsFar(room.Transform))
            return;
        switch (room.RelativePosition(Place))
        {
            case < 0:
                order = Math.Max(order, room.SortingOrder + 5);
                InsideRoom = null;
                break;
            case > 0:
                order = Math.Min(order, room.SortingOrder);
                InsideRoom = null;
                break;
            default:
                order = InsideRoom is null ? room.SortingOrder + 1 : Math.Max(order, room.SortingOrder + 1);
                InsideRoom = room;
                break;
        }
    }

    /// <summary>Sets the drawing order only when it has changed, since each change makes the screen sort everything again.</summary>
    protected void ApplyLayer()
    {
        if (Figure.SortingOrder != order)
            SetSpriteLayer(order);
    }

    private bool IsFar(Transform thing) => Vector2.DistanceSquared(Place, new(thing.Position.X, thing.Position.Y)) > SortingDistance * SortingDistance;
}

/// <summary>One step of a goal.</summary>
public abstract class CampusActorState
{
    public CampusActor Actor { get; set; } = null!;
    public Action? OnFinish { get; set; }
    public Action? OnUpdate { get; set; }
    public ActorDirection Direction { get; set; }

    protected bool IsNorth => (Direction & ActorDirection.N) != 0;

    public abstract void Start();

    public virtual void Update() => OnUpdate?.Invoke();

    public virtual void OnDestroy() { }

    protected void Finish() => OnFinish?.Invoke();

    /// <summary>Ends this state with its animation, unless another state has replaced it meanwhile.</summary>
    protected void FinishAfter(FigurePlay play) => play.Ended += () =>
    {
        if (Actor.CurrentState == this)
            Finish();
    };
}

/// <summary>A purpose made of several steps. A place taken for it is given back when the goal ends or is interrupted.</summary>
public abstract class CampusActorGoal
{
    public CampusActor Actor { get; set; } = null!;
    public Action? OnFinish { get; set; }
    public bool Finished { get; private set; }

    public abstract void Start();

    public virtual void Finish()
    {
        Finished = true;
        OnFinish?.Invoke();
    }

    public virtual void Interrupt() { }
}

/// <summary>Stands or sits for a while. A duration of zero ends it in its first frame.</summary>
public abstract class CampusTimedState : CampusActorState
{
    public float IdleTime { get; set; }

    public override void Update()
    {
        base.Update();
        IdleTime -= Actor.Host.Time.Delta;
        if (IdleTime <= 0)
            Finish();
    }
}
