/*
 * Gives the container a default for each listed service that no feature has registered; the ones
 * written here do nothing and answer at once with false, null or a completed task, so callers need
 * no null check.
 */
using Autofac;
using Brindle;

namespace Nightlore;

/// <summary>Stand-ins for features that the start can do without. A feature that registers the real service takes their place.</summary>
internal static class NullServices
{
    public static void Register(ContainerBuilder builder)
    {
        Add<NoPlatform, IStartPlatform>();
        Add<NoStories, IStartStories>();
        Add<NoGreetings, IStartGreetings>();
        Add<NoStoryAudio, IStoryAudio>();
        Add<NotificationBubbleServiceBase, INotificationBubbleService>();
        // A singleton is otherwise created at its first use; this creates the bubble service,
        // default or real, once the container is built.
        builder.RegisterBuildCallback(static x => x.Resolve<INotificationBubbleService>());

        // Autofac checks this condition in order of registration, so features must register first.
        void Add<T, TService>() where T : TService where TService : notnull => builder.RegisterService<T>().As<TService>().SingleInstance().IfNotRegistered(typeof(TService));
    }

    private sealed class NoPlatform : IStartPlatform
    {
        public Task InitPushServiceAsync() => Task.CompletedTask;
    }

    private sealed class NoStories : IStartStories
    {
        /// <summary>
        /// False without ever calling whenReady.
        /// </summary>
        public bool ShowPrologue(Action whenReady) => false;

        public Task<bool> PlayTutorialAsync(string chapter) => Task.FromResult(false);
    }

    private sealed class NoStoryAudio : IStoryAudio
    {
        public IAudioScope? CurrentAudioScope => null;
    }

    private sealed class NoGreetings : IStartGreetings
    {
        public Task ShowAsync() => Task.CompletedTask;
    }
}
