using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A game as small as a gallery page: popups, sample services, no account and no server.</summary>
public abstract class SampleGame : Component
{
    private IContainer container = null!;

    public PopupFactory Popups => container.Resolve<PopupFactory>();
    public ILifetimeScope Services => container;

    protected virtual void AddServices(ContainerBuilder builder) { }

    protected virtual void AddRoutes(PopupViewsConfigurationAsset table) { }

    protected abstract Task StartAsync();

    protected override void OnCreated()
    {
        var builder = new ContainerBuilder();
        var table = PopupViewsConfigurationAsset.Load(Path.Combine(ContentFolder.Find(), "routes"), Path.Combine(ContentFolder.Find(), "gallery"));
        AddRoutes(table);
        PopupViewsLifetimeConfiguration.Register(builder, table);
        SampleServices.Add(builder, SceneObject);
        builder.RegisterType<PopupFactory>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<PopupNavigation>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<NotificationBlocks>().SingleInstance();
        AddServices(builder);
        container = builder.Build();
        container.Resolve<FrameEntryPoints>();
        Popups.OnBeforeInitialize();
        container.Resolve<NotificationBlocks>();
    }

    protected override void OnStarted() => StartAsync().Forget();

    protected override void OnDestroyed()
    {
        foreach (var entry in Popups.AllEntriesOnStack.Concat(Popups.AllPinnedPopups))
            entry.Popup.Live()?.SceneObject.Destroy();
        Popups.GetVisualNavigationBar()?.SceneObject.Destroy();
        container.Dispose();
    }
}
