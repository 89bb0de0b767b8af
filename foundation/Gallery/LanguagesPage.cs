/*
 * Builds the languages page with a dependency container of its own, which holds the messenger, a
 * logger and the services for localization, assets and texts. The services are started first, then
 * an injector creates the page from its template. The container lives as long as the view, whose
 * Closed event disposes it.
 */
using Autofac;
using Nightlore.Engine;

namespace Brindle;

/// <summary>Shows a note in the selected language, with every kind of value that a text can contain, and a greeting in the font of each language.</summary>
[Gallery("Languages", "Foundation")]
public sealed class LanguagesPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var host = root.Host;
        var builder = new ContainerBuilder();
        // The messenger belongs to the host, so it must outlive the disposal of this container.
        builder.RegisterInstance(host.Part<GameMessenger>().Messenger).ExternallyOwned();
        builder.RegisterInstance<ILogger>(new BConsole(host, new()) { filterLogType = LogType.Error });
        builder.RegisterType<AppSystemService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<LocalizationService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<AssetCatalogService>().AsImplementedInterfaces().SingleInstance();
        builder.RegisterType<TextService>().AsSelf().AsImplementedInterfaces().SingleInstance();
        var container = builder.Build();
        // Neither start is awaited, so the page may be created before they are done.
        container.Resolve<LocalizationService>().InitializeOnEntryAsync(default)!.Forget();
        container.Resolve<TextService>().InitializeOnEntryAsync(default).Forget();

        var page = new Injector(container).Instantiate(host.Part<TemplateLibrary>().Get("Gallery/Languages"), root.Transform);
        page.GetComponent<LanguagesPageView>()!.Closed += container.Dispose;
    }
}
