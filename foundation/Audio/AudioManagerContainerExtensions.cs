using Autofac;
using Nightlore.Engine;

namespace Brindle;

public static class AudioManagerContainerExtensions
{
    public static void RegisterAudioManager(this ContainerBuilder builder, Mixer audioMixer, AudioListener audioListener)
    {
        builder.RegisterInstance(audioMixer).ExternallyOwned();
        builder.RegisterType<AudioManager>().As<IAudioManager>().As<ITickable>().AsSelf().SingleInstance();
        builder.RegisterInstance(audioListener).ExternallyOwned();
        builder.RegisterType<AudioUnit>().ExternallyOwned();
        builder.RegisterType<AudioScope>().ExternallyOwned();
    }
}
