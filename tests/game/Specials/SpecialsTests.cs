using Brindle;
using Duskmere;
using Nightlore.Engine;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Specials;

public sealed class SpecialsTests : IDisposable
{
    private readonly ManualClock clock = new();

    public SpecialsTests() => Duskmere.Clock.Current = clock;

    public void Dispose() => Duskmere.Clock.Current = TimeProvider.System;

    [Fact]
    public void Look()
    {
        using var played = new PlayedScreen("Specials");
        var scene = played.Scene;
        scene.Run(3);
        for (var i = 0; i < 8; i++)
        {
            scene.Click($"{i} Special");
            scene.Run(2.5);
            played.SavePicture("special-" + i);
        }
        Assert.Empty(played.Complaints);
    }
}
