using Autofac;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A small game: the shell's services, and just enough around them.</summary>
public sealed class ShellPageGame : SampleGame
{
    private const string Folder = "Gallery/Shell/";

    public PopupNavigation Navigation => Services.Resolve<PopupNavigation>();
    public PopupFactoryHudController Hud => Services.Resolve<PopupFactoryHudController>();

    protected override void AddServices(ContainerBuilder builder)
    {
        builder.RegisterType<PopupFactoryHudController>().SingleInstance();
        builder.RegisterType<GlobalBackNavigationDispatcher>().SingleInstance();
    }

    protected override async Task StartAsync()
    {
        Host.Part<GalleryPages>().LeavesOnBack = false;
        Services.Resolve<GlobalBackNavigationDispatcher>();
        Popups.InjectableInstantiator.Builder(Host.Part<TemplateLibrary>().Get("Shell/Covers")).Instantiate();
        await Navigation.GoHomeAsync(waitInit: true);
        await Hud.OnGameStartAsync();
    }

    protected override void AddRoutes(PopupViewsConfigurationAsset table)
    {
        foreach (var route in new[] { "Home", "Characters", "Campus", "Bag", "Missions", "Letters", "Profile", "Diary", "Album", "Shelf",
            "Book", "Atlas", "LostLetter", "BrokenDoor", "NoTemplate" })
        {
            table.TemplateAssetReferences.RemoveAll(x => x.Name == route);
            table.TemplateAssetReferences.Add(MakeRoute(route));
        }
        table.Home = table.GetRoute("Home");
    }

    private PopupAssetReferenceSetting MakeRoute(string name)
    {
        var isScreen = name is "Home" or "Characters" or "Campus";
        // Two routes may share a template, and still have their own settings.
        var template = name == "Atlas" ? "Book" : name;
        if (name != "NoTemplate")
            AddTemplate(template, isScreen ? "Screen" : "Popup");
        return new()
        {
            Name = name,
            Address = Folder + template,
            AssetReference = new(Folder + template),
            ViewTypeName = name == "NoTemplate" ? nameof(ShellPageTorn) : "ShellPage" + template,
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
