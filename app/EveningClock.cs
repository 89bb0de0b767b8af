using System.Diagnostics;

namespace Nightlore.App;

/// <summary>In the gallery it is always ten to eight in the evening of today: what opens at an hour is open.</summary>
internal sealed class EveningClock : TimeProvider
{
    private readonly long began = Stopwatch.GetTimestamp();
    private readonly DateTimeOffset evening = new(System.GetUtcNow().Date.AddHours(19).AddMinutes(50), TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow() => evening + Stopwatch.GetElapsedTime(began);
}
