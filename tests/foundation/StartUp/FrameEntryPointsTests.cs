/*
 * Checks that FrameEntryPoints calls its services in each frame while it lives, even when one of
 * them throws.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.StartUp;

public sealed class FrameEntryPointsTests : IDisposable
{
    private readonly Host host = new();
    private readonly List<string> told = [];

    public void Dispose() => host.Dispose();

    private sealed class Clock(List<string> told) : ITickable, IPostLateTickable
    {
        public void Tick() => told.Add("tick");

        public void PostLateTick() => told.Add("tock");
    }

    private sealed class Broken : ITickable
    {
        public void Tick() => throw new InvalidOperationException("no spring");
    }

    [Fact]
    public void Services_are_called_in_every_frame_whatever_fails_among_them()
    {
        host.LogSink = x => told.Add(x.Exception!.Message);
        var clock = new Clock(told);
        // The clock stands in both lists, as it ticks early and late. The using covers one step,
        // so the second step, after disposal, must add nothing to told.
        using (new FrameEntryPoints([new Broken(), clock], [clock]))
            host.Step();
        host.Step();
        Assert.Equal(["no spring", "tick", "tock"], told);
    }
}
