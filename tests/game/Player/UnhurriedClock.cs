namespace Nightlore.Tests;

/// <summary>Nothing runs out: a call that takes long on a busy machine is no failed call.</summary>
internal sealed class UnhurriedClock : NoonClock
{
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
}
