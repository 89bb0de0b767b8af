using Autofac;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The root of the game's services. It lives on the boot scene; a restart destroys it, and with it everything that it made.</summary>
public sealed class GameLifetimeScope : Component
{
    [Authored] private AudioListener audioListener = null!;
    [Authored] private SplashScreenController splashScreen = null!;

    /// <summary>Set by the restart that tears this scope down.</summary>
    public bool Restarting { get; set; }

    public AudioListener AudioListener => audioListener;
    public SplashScreenController SplashScreen => splashScreen;

    /// <summary>Nothing when the services could not be put together.</summary>
    public IContainer? Container { get; private set; }

    /// <summary>The running game's root scope: on the active scene, else on any other.</summary>
    public static GameLifetimeScope? FindFast()
    {
        var scenes = Host.Current.Scenes;
        return scenes.All.OrderByDescending(x => x == scenes.Active)
            .SelectMany(static x => x.Roots)
            .Select(static x => x.GetComponent<GameLifetimeScope>())
            .FirstOrDefault(static x => x is not null);
    }

    /// <summary>Registers all services: first what the scene brings, then every feature's own in their fixed order.</summary>
    public void Configure(ContainerBuilder builder)
    {
        foreach (var component in SceneObject.GetComponentsInChildren<IGameLifetimeConfigurationComponent>())
            component.OnConfigure(builder);

        // In every room: the features stand above this one.
        var slots = new ServiceSlots(this);
        foreach (var service in ServiceOrder.ByNeed([.. TypeRegistry.FindMarked(typeof(GameServiceAttribute))]))
            slots.Singleton(service);
        foreach (var module in TypeRegistry.FindMarked(typeof(IServiceModule)))
            ((IServiceModule)Activator.CreateInstance(module)!).Register(slots);
        slots.RegisterAll(builder);
        NullServices.Register(builder);
    }

    protected override void OnCreated()
    {
        Host.SuspendedChanged += TellPause;
        var builder = new ContainerBuilder();
        Configure(builder);
        Container = builder.Build();
        Container.Resolve<InjectableInstantiator>().InjectSceneObject(SceneObject);
        Container.Resolve<FrameEntryPoints>();
        if (Host.Part<ApplicationInfo>().IsDevelopment)
            DeveloperCommands.Attach(this, (BConsole)Container.Resolve<ICommandConsole>());
    }

    protected override void OnStarted() => Container!.Resolve<GameEntryPoint>().Start();

    protected override void OnDestroyed()
    {
        Host.SuspendedChanged -= TellPause;
        Container?.Dispose();
    }

    private void TellPause(bool paused) => Host.Part<GameMessenger>().Messenger.Send(new ApplicationPauseChangedMessage(paused));
}
