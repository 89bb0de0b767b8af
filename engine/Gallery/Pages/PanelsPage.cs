using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Every panel style of the theme: normal, highlighted, pressed, selected, switched off.</summary>
[Gallery("Panels")]
public sealed class PanelsPage : GalleryPage
{
    private static readonly Vector2 panelSize = new(52, 52);

    public override void Build(SceneObject root)
    {
        var grid = new SceneObject("Grid", root.Transform);
        grid.Rect.Stretch(48, 24, 48, 24);
        var group = grid.AddComponent<GridGroup>();
        (group.Cell, group.Gap, group.Columns) = (new(480, 68), new(24, 10), 2);
        foreach (var name in root.Host.Part<Theme>().PanelNames)
            Show(name, new SceneObject(name, grid.Transform));
    }

    private static void Show(string style, SceneObject cell)
    {
        var caption = new SceneObject("Name", cell.Transform);
        caption.Rect.Stretch(right: 480 - 172);
        var label = caption.AddComponent<Label>();
        (label.Text, label.Style, label.MinSize, label.Wraps) = (style, "caption", 16, false);
        foreach (var state in Enum.GetValues<SelectionState>())
        {
            var panel = new SceneObject($"{state}", cell.Transform).AddComponent<Panel>();
            var place = panel.SceneObject.Rect;
            place.SetInsetAndSizeFromParentEdge(Edge.Left, 180 + (int)state * (panelSize.X + 10), panelSize.X);
            place.SetInsetAndSizeFromParentEdge(Edge.Top, 8, panelSize.Y);
            panel.Style = style;
            panel.ShowState(state, isInstant: true);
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
