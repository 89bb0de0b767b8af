using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>What is heard when the game opens: the title's music, behind a sound if it doesn't play yet. Brings the camera service along.</summary>
public sealed class StartupAssetsLifetimeConfiguration : GameLifetimeConfigurationComponent
{
    [Authored(Optional = true)] private AssetReference<AudioClip> m_StartingBGM = new();
    [Authored(Optional = true)] private AssetReference<AudioClip> m_StartingBGMIntro = new();
    [Authored(Optional = true)] private AssetReference<AudioClip> m_HeroSound = new();

    private AudioUnit? music;
    private bool isOpening;

    public AssetReference<AudioClip> StartingBGM { get => m_StartingBGM; set => m_StartingBGM = value; }
    public AssetReference<AudioClip> HeroSound { get => m_HeroSound; set => m_HeroSound = value; }

    public override void OnConfigure(ContainerBuilder builder)
    {
        builder.RegisterService<CameraManager>().AsImplementedInterfaces().AsSelf().SingleInstance();
        builder.RegisterInstance(this).ExternallyOwned();
    }

    internal async Task PlayAsync(IAudioManager manager, bool playHeroSound)
    {
        // What opens the game is over once its music plays.
        if (!StartingBGM.IsSet || isOpening || music is { IsActive: true })
            return;
        isOpening = true;
        try
        {
            await OpenAsync(manager, playHeroSound);
        }
        finally
        {
            isOpening = false;
        }
    }

    private async Task OpenAsync(IAudioManager manager, bool playHeroSound)
    {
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
        music = manager.PlayAudioUnit(clip, AudioChannelType.BGM, new()
        {
            stopExistingAudio = true,
            resumeExisting = true,
            LoopForever = true,
            fadeIn = AudioManagerConstants.FadeDefaultTime,
            prePlay = intro,
        });
    }
}
