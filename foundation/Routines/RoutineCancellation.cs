using Nightlore.Engine;

namespace Brindle;

public enum RoutineStatus
{
    NotRunning = 0,
    Running = 1,
    Canceled = 2,
}

/// <summary>Cancels a routine that asks its token at each step. Its owner's end cancels it too.</summary>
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

/// <summary>Without a source it never cancels.</summary>
public readonly record struct RoutineCancellationToken(RoutineCancellationTokenSource? Source)
{
    public bool CanCancel => Source is { CanCancel: true };
    public bool IsCancellationRequested => Source is { Canceled: true };
}
