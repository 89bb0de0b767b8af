using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>The sounds with which the game opens: an effect, then the title's music. Also registers the camera service.</summary>
public sealed class StartupAssetsLifetimeConfiguration : GameLifetimeConfigurationComponent
{
    [Authored(Optional = true)] private AssetReference<AudioClip> m_StartingBGM = new();
    [Authored(Optional = true)] private AssetReference<AudioClip> m_StartingBGMIntro = new();
    [Authored(Optional = true)] private AssetReference<AudioClip> m_HeroSound = new();

    public AssetReference<AudioClip> StartingBGM { get => m_StartingBGM; set => m_StartingBGM = value; }
    public AssetReference<AudioClip> HeroSound { get => m_HeroSound; set => m_HeroSound = value; }

    public override void OnConfigure(ContainerBuilder builder)
    {
        builder.RegisterService<CameraManager>().AsImplementedInterfaces().AsSelf().SingleInstance();
        builder.RegisterInstance(this).ExternallyOwned();
    }

    /// <summary>Starts the title's music. If it already plays, it goes on, even when the screen that played it is closing.</summary>
    internal async Task PlayAsync(IAudioManager manager, bool playHeroSound)
    {
        if (!StartingBGM.IsSet)
            return;
        var start = Host.Time.Seconds;
        if (playHeroSound && HeroSound.IsSet && await HeroSound.LoadOrGetAsync().WaitAsync() is { } hero && !IsDestroyed)
        {
            manager.PlayAudioClip(hero, AudioChannelType.SFX, default);
            start = Host.Time.Seconds + hero.Length;
        }

        if (await StartingBGM.LoadOrGetAsync().WaitAsync() is not { } clip || IsDestroyed)
            return;
        var intro = m_StartingBGMIntro.IsSet ? await m_StartingBGMIntro.LoadOrGetAsync().WaitAsync() : null;
        await Wait.Until(() => Host.Time.Seconds >= start, DestroyToken);
        // A screen that has closed in this frame releases its sound in the next one.
        await Wait.NextFrame();
        await Wait.NextFrame();
        var former = (manager as IAudioManagerInternals)?.AudioUnitCleanup.FirstOrDefault(x => x.Clip == clip && x.SourcePlaying)?.Source;
        var unit = manager.PlayAudioUnit(clip, AudioChannelType.BGM, new()
        {
            stopExistingAudio = true,
            resumeExisting = true,
            LoopForever = true,
            fadeIn = AudioManagerConstants.FadeDefaultTime,
            prePlay = former is null ? intro : null,
        });
        if (former is not null && unit?.Source is { } source)
            source.TimeSamples = former.TimeSamples;
    }
}
