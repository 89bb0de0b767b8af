using Nightlore.Engine;

namespace Nightlore;

/// <summary>A page that shows parts of screens: a template with its view, among sample services.</summary>
public abstract class SamplePage(string template, Type view) : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var item = new SceneObject("Game", root.Transform);
        item.SetActive(false);
        item.AddComponent<SamplePageGame>().Route = new()
        {
            Name = "GalleryPage",
            Address = template,
            AssetReference = new(template),
            ViewTypeName = view.Name,
        };
        item.SetActive(true);
    }
}

public sealed class SamplePageGame : SampleGame
{
    public PopupAssetReferenceSetting Route { get; set; } = null!;

    protected override void AddRoutes(PopupViewsConfigurationAsset table) => table.TemplateAssetReferences.Add(Route);

    protected override Task StartAsync() => Popups.ShowPopupFromSettingsAsync<Brindle.IVisualBase>(Route);
}
