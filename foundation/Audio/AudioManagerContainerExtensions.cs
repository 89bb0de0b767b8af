/*
 * Registers one shared AudioManager, plus the units and scopes it resolves. The container doesn't
 * dispose externally owned objects, so units and scopes are ended by the manager and their
 * callers.
 */
using Autofac;
using Nightlore.Engine;

namespace Brindle;

public static class AudioManagerContainerExtensions
{
    public static void RegisterAudioManager(this ContainerBuilder builder, Mixer audioMixer, AudioListener audioListener)
    {
        builder.RegisterInstance(audioMixer).ExternallyOwned();
        builder.RegisterService<AudioManager>().As<IAudioManager>().As<ITickable>().AsSelf().SingleInstance();
        builder.RegisterInstance(audioListener).ExternallyOwned();
        builder.RegisterService<AudioUnit>().ExternallyOwned();
        builder.RegisterService<AudioScope>().ExternallyOwned();
    }
}
