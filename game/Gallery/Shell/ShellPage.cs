using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The whole shell with three screens and a dozen popups, some of which can't be opened.</summary>
[Gallery("Shell", "Game")]
public sealed class ShellPage : GalleryPage
{
    public override void Build(SceneObject root) => root.AddComponent<ShellPageGame>();
}

/// <summary>A small game: the shell's services, and just enough around them.</summary>
public sealed class ShellPageGame : Component
{
    private const string Folder = "Gallery/Shell/";

    private IContainer container = null!;

    public PopupFactory Popups => container.Resolve<PopupFactory>();
    public PopupNavigation Navigation => container.Resolve<PopupNavigation>();
    public PopupFactoryHudController Hud => container.Resolve<PopupFactoryHudController>();
    public ILifetimeScope Services => container;

    protected override void OnCreated()
    {
        var builder = new ContainerBuilder();
        PopupViewsLifetimeConfiguration.Register(builder, MakeTable());
        AddSurroundings(builder);
        builder.RegisterType<PopupFactory>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<PopupNavigation>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<PopupFactoryHudController>().SingleInstance();
        builder.RegisterType<GlobalBackNavigationDispatcher>().SingleInstance();
        builder.RegisterType<NotificationBlocks>().SingleInstance();
        container = builder.Build();

        Host.Part<GalleryPages>().LeavesOnBack = false;
        Popups.OnBeforeInitialize();
        container.Resolve<NotificationBlocks>();
        NumberFormatters.Register(Host.Part<StringTables>());
        container.Resolve<GlobalBackNavigationDispatcher>();
        Popups.InjectableInstantiator.Builder(Host.Part<TemplateLibrary>().Get("Shell/Covers")).Instantiate();
    }

    protected override void OnStarted() => StartAsync().Forget();

    protected override void OnDestroyed()
    {
        foreach (var entry in Popups.AllEntriesOnStack.Concat(Popups.AllPinnedPopups))
            entry.Popup.Live()?.SceneObject.Destroy();
        Popups.GetVisualNavigationBar()?.SceneObject.Destroy();
        container.Dispose();
    }

    private async Task StartAsync()
    {
        await Navigation.GoHomeAsync(waitInit: true);
        await Hud.OnGameStartAsync();
    }

    private void AddSurroundings(ContainerBuilder builder)
    {
        builder.RegisterInstance(Host.Part<GameMessenger>().Messenger).ExternallyOwned();
        builder.RegisterInstance(Host.Part<EventSystem>()).ExternallyOwned();
        builder.RegisterInstance(new BrindleUIInputModule(Host));
        builder.RegisterInstance<ILogger>(new BConsole(Host, Host.Part<GameLog>().Logger));
        builder.RegisterType<InjectableInstantiator>().InstancePerLifetimeScope();
        builder.RegisterType<InputService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<AssetCatalogService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<StandardAssetScope>().ExternallyOwned();
        builder.RegisterType<AppSystemService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<LocalizationService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<CameraManager>().SingleInstance();
        builder.Register(_ => new RoutineFactory(SceneObject)).As<IRoutineFactory>().SingleInstance();
        builder.RegisterAudioManager(Host.Part<Mixer>(), SceneObject.AddComponent<AudioListener>());
        builder.RegisterType<EmptyViewModel>().InstancePerLifetimeScope();
        builder.RegisterType<ShellPagePlayer>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPagePurse>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPageNetwork>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<TimeService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<ShellPageDevice>().AsImplementedInterfaces().SingleInstance();
    }

    private PopupViewsConfigurationAsset MakeTable()
    {
        var table = PopupViewsConfigurationAsset.Load(Path.Combine(ContentFolder.Find(), "routes"));
        foreach (var route in new[] { "Home", "Characters", "Campus", "Bag", "Missions", "Letters", "Profile", "Diary", "Album", "Shelf", "Book", "LostLetter", "BrokenDoor", "NoTemplate" })
        {
            table.TemplateAssetReferences.RemoveAll(x => x.Name == route);
            table.TemplateAssetReferences.Add(MakeRoute(route));
        }
        return table;
    }

    private PopupAssetReferenceSetting MakeRoute(string name)
    {
        var isScreen = name is "Home" or "Characters" or "Campus";
        if (name != "NoTemplate")
            AddTemplate(name, isScreen ? "Screen" : "Popup");
        return new()
        {
            Name = name,
            Address = Folder + name,
            AssetReference = new(Folder + name),
            ViewTypeName = name == "NoTemplate" ? nameof(ShellPageTorn) : "ShellPage" + name,
            History = new(isScreen ? HistoryStackOption.Replace : HistoryStackOption.Push, name == "Book" ? ["Shelf"] : []),
        };
    }

    private void AddTemplate(string name, string kind)
    {
        var library = Host.Part<TemplateLibrary>();
        if (!library.Has(Folder + name))
        {
            library.Add(Folder + name, library.Parse($"""
                <use id="view" template="{Folder}{kind}" name="{name}" fill="parent">
                  <ShellPage{name} rootCanvasGroup="@view/Content" viewTransform="@view/Panel"/>
                </use>
                """, Folder + name));
        }
    }
}

/// <summary>Its template is nowhere to be found.</summary>
public sealed class ShellPageTorn : ShellPagePopup;
