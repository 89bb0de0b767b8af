namespace Nightlore.Engine;

/// <summary>Every colour of the theme by its name.</summary>
[Gallery("Colours")]
public sealed class ColorsPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var grid = new SceneObject("Grid", root.Transform);
        grid.Rect.Stretch(48, 48, 48, 48);
        var group = grid.AddComponent<GridGroup>();
        (group.Cell, group.Gap, group.Columns) = (new(228, 180), new(24, 24), 4);
        foreach (var (name, color) in root.Host.Part<Theme>().Colors)
        {
            var cell = new SceneObject(name, grid.Transform);
            var swatch = new SceneObject("Swatch", cell.Transform);
            swatch.Rect.Stretch(bottom: 52);
            var panel = swatch.AddComponent<Panel>();
            (panel.Style, panel.Color) = ("swatch", color);
            var label = new SceneObject("Name", cell.Transform).AddComponent<Label>();
            label.SceneObject.Rect.Stretch(top: 136);
            (label.Text, label.Style, label.MinSize) = (name, "caption", 20);
        }
    }
}
