using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The services that all features need: log, messages, time, files, input, sound, and the way to the server.</summary>
internal sealed class CoreServices : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        var host = Host.Current;
        slots.Add(nameof(RoutineFactory), x => x.Register(_ => new RoutineFactory(slots.Scope.SceneObject)).As<IRoutineFactory>().SingleInstance());
        slots.Add(nameof(BConsole), x => x.Register(y => new BConsole(host, host.Part<GameLog>().Logger, y.ResolveOptional<ICrashReporting>()))
            .As<ICommandConsole>().As<ILogger>().SingleInstance());
        slots.Add("Messenger", x => x.RegisterInstance(host.Part<GameMessenger>().Messenger).ExternallyOwned());
        slots.SingletonAs<AppSystemService>(typeof(IAppSystemService), typeof(IGameEntryPointInitializerAsync));
        slots.Add(nameof(InjectableInstantiator), x => x.RegisterService<InjectableInstantiator>().InstancePerLifetimeScope());
        slots.Singleton<RenderTextureProvider>();
        slots.Singleton<RenderTextureFadeService>();
        slots.SingletonAs<LocalizationService>(typeof(ILocalization), typeof(IEngineLocalization),
            typeof(IGameEntryPointInitializerAsync), typeof(LocalizationService));
        slots.Singleton<AssetCatalogService>();
        slots.Singleton<TextService>();
        slots.Transient<StandardAssetScope>();
        slots.Only<GameEntryPoint>();

        slots.Only<NetworkCache>();
        slots.Only<IncidentalService>();
        slots.Only<PackageService>();
        slots.ViewModel<EmptyViewModel>();
        slots.Only<TopicCacheService>();
        // Created at once, because it needs the first token, which comes with the login.
        slots.Add(nameof(TopicCacheService), static x => x.RegisterBuildCallback(static y => y.Resolve<TopicCacheService>()));
        slots.SingletonAs<FileService>(typeof(IFileService));

        slots.Add(nameof(SplashScreenController), x => x.RegisterInstance(slots.Scope.SplashScreen).ExternallyOwned());
        slots.Add(nameof(EventSystem), x => x.RegisterInstance(host.Part<EventSystem>()).ExternallyOwned());
        slots.Add(nameof(BrindleUIInputModule), x => x.RegisterInstance(new BrindleUIInputModule(host)).ExternallyOwned());
        slots.Add(ServiceOrder.AudioManager, x => x.RegisterAudioManager(host.Part<Mixer>(), slots.Scope.AudioListener));

        // Not services of the game, but what its services run on.
        slots.Add(nameof(NetworkService), x => x.RegisterService<WebClient>().As<IWebClient>().SingleInstance());
        slots.Add(nameof(TopicCacheService), x => x.RegisterService<LiveClientFactory>().As<ILiveClientFactory>().SingleInstance());
        slots.Add(nameof(GameEntryPoint), x => x.RegisterService<FrameEntryPoints>().SingleInstance());
    }
}

/// <summary>The log's last stop outlives every restart.</summary>
public sealed class GameLog
{
    public EngineLogger Logger { get; } = new();
}
