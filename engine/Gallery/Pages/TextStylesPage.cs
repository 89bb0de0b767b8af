using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Every text style of the theme.</summary>
[Gallery("Text styles")]
public sealed class TextStylesPage : GalleryPage
{
    private const float Margin = 48;
    private const float Gap = 12;

    /// <summary>Text that is darker than this is shown on a light panel.</summary>
    private const float DarkestOnNight = 0.42f;

    /// <summary>Shows the styles in two columns, scaled down until all lines fit into the lowest window.</summary>
    public override void Build(SceneObject root)
    {
        var theme = root.Host.Part<Theme>();
        var names = theme.TextNames.ToArray();
        var half = names.Sum(HeightOf) / 2;
        var left = names.TakeWhile((_, i) => names.Take(i).Sum(HeightOf) < half).ToArray();
        var height = Math.Max(left.Sum(HeightOf), names.Skip(left.Length).Sum(HeightOf));
        var scale = Math.Min(1, (GameScreen.MinHeight - 2 * Margin) / height);
        var size = new Vector2((GameScreen.Width / 2 - 1.5f * Margin) / scale, height);
        AddColumn(root, left, Margin, size, scale);
        AddColumn(root, names[left.Length..], (GameScreen.Width + Margin) / 2, size, scale);

        float HeightOf(string name) => theme.Text(name).Line + Gap;
    }

    private static void AddColumn(SceneObject root, string[] names, float x, Vector2 size, float scale)
    {
        var column = new SceneObject("Column", root.Transform);
        var rect = column.Rect;
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new(0, 1);
        (rect.SizeDelta, rect.AnchoredPosition, rect.LocalScale) = (size, new(x, -Margin), new(scale, scale, 1));
        column.AddComponent<ColumnGroup>().Gap = Gap;
        foreach (var name in names)
        {
            var label = new SceneObject(name, column.Transform).AddComponent<Label>();
            (label.Style, label.Text, label.Wraps, label.Overflow) = (name, $"{name} 12 灯守り 등불", false, TextOverflow.Ellipsis);
            if (root.Host.Part<Theme>().Text(name).Color is var color && 0.3f * color.R + 0.6f * color.G + 0.1f * color.B < DarkestOnNight)
                label.Transform.SetParent(AddLight(column), worldPositionStays: false);
        }
    }

    private static Transform AddLight(SceneObject column)
    {
        var light = new SceneObject("Light", column.Transform);
        light.AddComponent<ColumnGroup>();
        light.AddComponent<Panel>().Style = "fill";
        return light.Transform;
    }
}
