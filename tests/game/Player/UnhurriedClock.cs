namespace Nightlore.Tests;

/// <summary>Switches timeouts off, because a call that takes long on a busy machine hasn't failed.</summary>
internal sealed class UnhurriedClock : NoonClock
{
    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        base.CreateTimer(callback, state, Timeout.InfiniteTimeSpan, Timeout.InfiniteTimeSpan);
}
