using System.Runtime.CompilerServices;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

internal static class Frames
{
    private static readonly TimeSpan longestWait = TimeSpan.FromMinutes(2);

    /// <summary>Runs frames until the condition holds. Files and connections need real time, in which much game time may pass, or none.</summary>
    /// <param name="seconds">The game time that each frame takes.</param>
    public static void Until(this Host host, Func<bool> condition, double seconds = 1 / 60.0,
        [CallerArgumentExpression(nameof(condition))] string? what = null) => Assert.True(SpinWait.SpinUntil(() =>
    {
        host.Step(seconds);
        return condition();
    }, longestWait), $"It never happens: {what}");
}
