namespace Nightlore.Tests;

/// <summary>A clock that only the test moves. Timers that fall due on the way are run.</summary>
internal sealed class ManualClock : TimeProvider
{
    private readonly List<Alarm> alarms = [];
    private DateTimeOffset now = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);

    public long Seconds => now.ToUnixTimeSeconds();

    public override DateTimeOffset GetUtcNow() => now;

    public void Advance(double seconds) => Move(x => x.AddSeconds(seconds));

    public void Set(DateTime utc) => Move(_ => new(utc, TimeSpan.Zero));

    private void Move(Func<DateTimeOffset, DateTimeOffset> step)
    {
        Alarm[] due;
        lock (alarms)
        {
            now = step(now);
            due = [.. alarms.Where(x => x.Due <= now)];
        }
        foreach (var alarm in due)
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
            lock (clock.alarms)
            {
                clock.alarms.Remove(this);
                Due = clock.now + dueTime;
                if (dueTime >= TimeSpan.Zero)
                    clock.alarms.Add(this);
            }
            return true;
        }

        public void Ring()
        {
            Dispose();
            ring();
        }

        public void Dispose()
        {
            lock (clock.alarms)
                clock.alarms.Remove(this);
        }

        public ValueTask DisposeAsync()
        {
            Dispose();
            return default;
        }
    }
}
