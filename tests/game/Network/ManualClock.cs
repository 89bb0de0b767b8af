namespace Nightlore.Tests;

/// <summary>A clock that only the test moves.</summary>
internal sealed class ManualClock : TimeProvider
{
    private DateTimeOffset now = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);

    public long Seconds => now.ToUnixTimeSeconds();

    public override DateTimeOffset GetUtcNow() => now;

    public void Advance(double seconds) => now = now.AddSeconds(seconds);

    public void Set(DateTime utc) => now = new(utc, TimeSpan.Zero);
}
