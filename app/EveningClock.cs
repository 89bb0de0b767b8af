using System.Diagnostics;

namespace Nightlore.App;

/// <summary>The gallery's clock always begins at ten to eight in the evening, when raids are open.</summary>
internal sealed class EveningClock : TimeProvider
{
    private readonly long began = Stopwatch.GetTimestamp();
    private readonly DateTimeOffset evening = new(System.GetUtcNow().Date.AddHours(19).AddMinutes(50), TimeSpan.Zero);

    public override DateTimeOffset GetUtcNow() => evening + Stopwatch.GetElapsedTime(began);
}
