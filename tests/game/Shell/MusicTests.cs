using Brindle;
using Nightlore.Tests.Screens;
using Xunit;

namespace Nightlore.Tests.Shell;

public sealed class MusicTests
{
    [Fact]
    public void The_same_music_goes_on_wherever_the_bar_leads()
    {
        using var played = new PlayedScreen("Home");
        AudioUnit? Music() => played.Get<IAudioManager>().GetTopScope()?.FindAudioUnit(AudioChannelType.BGM);
        played.Until(() => Music() is not null);
        var music = Music();
        foreach (var button in new[] { "Story", "Characters", "Shop", "Home" })
        {
            var before = played.Current;
            played.Scene.Click("Items/" + button);
            played.Until(() => played.Current is { } now && now != before);
            played.Scene.Run(1);
            Assert.Same(music, Music());
        }
    }
}
