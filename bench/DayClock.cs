namespace Nightlore.Bench;

/// <summary>A clock that is set by hand, so that days pass as fast as they are played.</summary>
internal sealed class DayClock : TimeProvider
{
    public static readonly DateTimeOffset FirstDay = new(2026, 3, 2, 0, 0, 0, TimeSpan.Zero);

    public DateTimeOffset Now { get; set; } = FirstDay;

    public override DateTimeOffset GetUtcNow() => Now;
}
