using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class UnsentWorkTests
{
    /// <summary>A crash in the middle of long training costs some seconds of it, not all.</summary>
    [Fact]
    public void Work_that_never_pauses_still_leaves_every_few_seconds()
    {
        using var host = new Host();
        var (unsent, sent, done) = (host.Part<UnsentWork>(), 0, 0);
        for (var press = 0; press < 60; press++)
        {
            done++;
            unsent.SendLater(this, () => sent = done);
            host.Run(0.2);
            Assert.InRange(done - sent, 0, 26);
        }
        host.Run(2.1);
        Assert.Equal(60, sent);
    }
}
