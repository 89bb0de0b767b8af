namespace Nightlore.Tests;

internal sealed class StoppedClock(long utx) : TimeProvider
{
    public override DateTimeOffset GetUtcNow() => DateTimeOffset.FromUnixTimeSeconds(utx);
}
