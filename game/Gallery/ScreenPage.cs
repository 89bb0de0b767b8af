using Nightlore.Engine;

namespace Nightlore;

/// <summary>A page that is a real screen: a template with its view, opened as the game opens it.</summary>
public abstract class ScreenPage(string template, Type view) : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var item = new SceneObject("Game", root.Transform);
        item.SetActive(false);
        item.AddComponent<ScreenPageGame>().Route = new()
        {
            Name = "GalleryPage",
            Address = template,
            AssetReference = new(template),
            ViewTypeName = view.Name,
        };
        item.SetActive(true);
    }
}

public sealed class ScreenPageGame : SampleGame
{
    public PopupAssetReferenceSetting Route { get; set; } = null!;

    protected override void AddRoutes(PopupViewsConfigurationAsset table) => table.TemplateAssetReferences.Add(Route);

    protected override Task StartAsync() => Popups.ShowPopupFromSettingsAsync<Brindle.IVisualBase>(Route);
}
