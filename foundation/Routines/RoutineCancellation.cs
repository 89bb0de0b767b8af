using Nightlore.Engine;

namespace Brindle;

public enum RoutineStatus
{
    NotRunning = 0,
    Running = 1,
    Canceled = 2,
}

/// <summary>Cancels a routine that checks its token at each step. The end of its owner cancels the routine too.</summary>
public sealed class RoutineCancellationTokenSource(Component owner)
{
    private readonly Component routineOwner = owner;
    private RoutineStatus state;

    public bool CanCancel => state == RoutineStatus.Running;
    public bool Canceled => routineOwner == null || state == RoutineStatus.Canceled;
    public RoutineCancellationToken Token => new(this);

    public void Start() => state = RoutineStatus.Running;

    public void Cancel()
    {
        if (CanCancel)
            state = RoutineStatus.Canceled;
    }

    public void Complete() => state = RoutineStatus.NotRunning;
}

/// <summary>A token without a source is never cancelled.</summary>
public readonly record struct RoutineCancellationToken(RoutineCancellationTokenSource? Source)
{
    public bool CanCancel => Source is { CanCancel: true };
    public bool IsCancellationRequested => Source is { Canceled: true };
}
