namespace Nightlore.Tests;

/// <summary>A clock that the test sets.</summary>
internal sealed class ManualTime : TimeProvider
{
    public DateTimeOffset Now { get; set; } = new(2026, 3, 2, 12, 0, 0, TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow() => Now;

    public void Pass(double hours) => Now += TimeSpan.FromHours(hours);
}
