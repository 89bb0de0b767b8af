using System.Runtime.CompilerServices;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

internal static class Frames
{
    private static readonly TimeSpan longestWait = TimeSpan.FromMinutes(2);

    /// <summary>Steps frames until it holds. Files and connections take real time, in which a minute of the game may pass, or none.</summary>
    /// <param name="seconds">How long each frame is for the game.</param>
    public static void Until(this Host host, Func<bool> condition, double seconds = 1 / 60.0, [CallerArgumentExpression(nameof(condition))] string? what = null) => Assert.True(SpinWait.SpinUntil(() =>
    {
        host.Step(seconds);
        return condition();
    }, longestWait), $"It never happens: {what}");
}
