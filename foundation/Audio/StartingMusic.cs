using Nightlore.Engine;

namespace Brindle;

/// <summary>What is heard when the game opens: a sound, and behind it the title's music.</summary>
/// <param name="loadClip">Finds a clip by its address; none when that fails.</param>
public sealed class StartingMusic(string startingBGM, string heroSound, Func<string, Task<AudioClip?>> loadClip)
{
    public async Task PlayAsync(IAudioManager manager, bool playHeroSound)
    {
        if (startingBGM.Length == 0)
            return;

        var wait = 0.0;
        if (playHeroSound && heroSound.Length > 0 && await loadClip(heroSound) is { } hero)
        {
            manager.PlayAudioClip(hero, AudioChannelType.SFX, default);
            wait = hero.Length;
        }

        var start = Host.Current.Time.Seconds + wait;
        if (await loadClip(startingBGM) is not { } music)
            return;
        await Wait.Until(() => Host.Current.Time.Seconds >= start);
        manager.PlayAudioClip(music, AudioChannelType.BGM, new()
        {
            stopExistingAudio = true,
            resumeExisting = true,
            LoopForever = true,
            fadeIn = AudioManagerConstants.FadeDefaultTime,
        });
    }
}
