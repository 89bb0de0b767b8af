using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>Stand-ins for features that the start can do without. A feature that registers the real service takes their place.</summary>
internal static class NullServices
{
    public static void Register(ContainerBuilder builder)
    {
        Add<NoStories, IStartStories>();
        Add<NoStoryAudio, IStoryAudio>();
        builder.RegisterBuildCallback(static x => x.Resolve<INotificationBubbleService>());

        void Add<T, TService>() where T : TService where TService : notnull =>
            builder.RegisterService<T>().As<TService>().SingleInstance().IfNotRegistered(typeof(TService));
    }

    private sealed class NoStories : IStartStories
    {
        public bool ShowPrologue(Action whenReady) => false;

        public Task<bool> PlayTutorialAsync(string chapter) => Task.FromResult(false);
    }

    private sealed class NoStoryAudio : IStoryAudio
    {
        public IAudioScope? CurrentAudioScope => null;
    }
}
