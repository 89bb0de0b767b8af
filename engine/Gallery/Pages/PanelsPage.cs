namespace Nightlore.Engine;

/// <summary>Every panel style of the theme in every state.</summary>
[Gallery("Panels")]
public sealed class PanelsPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var grid = new SceneObject("Grid", root.Transform);
        grid.Rect.Stretch(48, 48, 48, 48);
        var group = grid.AddComponent<GridGroup>();
        (group.Cell, group.Gap, group.Columns) = (new(170, 100), new(24, 24), 5);
        foreach (var name in root.Host.Part<Theme>().PanelNames)
        {
            foreach (var state in Enum.GetValues<SelectionState>())
            {
                var panel = new SceneObject(name, grid.Transform).AddComponent<Panel>();
                panel.Style = name;
                panel.ShowState(state, isInstant: true);
            }
        }
    }
}

[Gallery("Icons")]
public sealed class IconsPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var grid = new SceneObject("Grid", root.Transform);
        grid.Rect.Stretch(48, 48, 48, 48);
        var group = grid.AddComponent<GridGroup>();
        (group.Cell, group.Gap) = (new(96, 96), new(24, 24));
        foreach (var name in root.Host.Part<Theme>().IconNames)
        {
            var icon = new SceneObject(name, grid.Transform).AddComponent<Icon>();
            (icon.IconName, icon.Tint) = (name, 0.16f);
        }
    }
}
