namespace Nightlore.Tests;

/// <summary>A clock that only the test moves; its timers ring on the way.</summary>
internal sealed class ManualClock : TimeProvider
{
    private readonly List<Alarm> alarms = [];
    private DateTimeOffset now = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);

    public long Seconds => now.ToUnixTimeSeconds();

    public override DateTimeOffset GetUtcNow() => now;

    public void Advance(double seconds) => Set(now.AddSeconds(seconds).UtcDateTime);

    public void Set(DateTime utc)
    {
        now = new(utc, TimeSpan.Zero);
        foreach (var alarm in alarms.Where(x => x.Due <= now).ToArray())
            alarm.Ring();
    }

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period)
    {
        var alarm = new Alarm(this, () => callback(state));
        alarm.Change(dueTime, period);
        return alarm;
    }

    private sealed class Alarm(ManualClock clock, Action ring) : ITimer
    {
        public DateTimeOffset Due { get; private set; }

        public bool Change(TimeSpan dueTime, TimeSpan period)
        {
            clock.alarms.Remove(this);
            if (dueTime < TimeSpan.Zero)
                return true;
            Due = clock.now + dueTime;
            clock.alarms.Add(this);
            return true;
        }

        public void Ring()
        {
            clock.alarms.Remove(this);
            ring();
        }

        public void Dispose() => clock.alarms.Remove(this);

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
