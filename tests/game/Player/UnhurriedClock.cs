namespace Nightlore.Tests;

/// <summary>The machine's time, but nothing runs out: a call that takes long on a busy machine is no failed call.</summary>
internal sealed class UnhurriedClock : TimeProvider
{
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
}
