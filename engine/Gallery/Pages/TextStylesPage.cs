namespace Nightlore.Engine;

/// <summary>Every text style of the theme.</summary>
[Gallery("Text styles")]
public sealed class TextStylesPage : GalleryPage
{
    public override void Build(SceneObject root)
    {
        var column = new SceneObject("Column", root.Transform);
        column.Rect.Stretch(48, 48, 48, 48);
        column.AddComponent<ColumnGroup>().Gap = 12;
        foreach (var name in root.Host.Part<Theme>().TextNames)
        {
            var label = new SceneObject(name, column.Transform).AddComponent<Label>();
            label.Style = name;
            label.Text = $"{name}: 12 lamps 灯守り 등불";
            if (root.Host.Part<Theme>().Text(name).Color is { R: < 0.3f, G: < 0.3f, B: < 0.3f })
                label.Transform.SetParent(AddLight(column), worldPositionStays: false);
        }
    }

    /// <summary>Dark texts are written on lamplight and paper.</summary>
    private static Transform AddLight(SceneObject column)
    {
        var light = new SceneObject("Light", column.Transform);
        light.AddComponent<ColumnGroup>();
        light.AddComponent<Panel>().Style = "fill";
        return light.Transform;
    }
}
