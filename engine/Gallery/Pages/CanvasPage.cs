using System.Numerics;

namespace Nightlore.Engine;

/// <summary>What a canvas can do with one small picture: stretch, repeat, fill, cut, fade, turn and sort it.</summary>
[Gallery("Canvas")]
public sealed class CanvasPage : GalleryPage
{
    private const float Corner = 24;

    public override void Build(SceneObject root)
    {
        var grid = new SceneObject("Grid", root.Transform);
        grid.Rect.Stretch(48, 48, 48, 48);
        var group = grid.AddComponent<GridGroup>();
        (group.Cell, group.Gap, group.Columns) = (new(312, 260), new(24, 24), 3);

        var texture = Tile();
        var sprite = new Sprite(texture) { Border = new(Corner, Corner, Corner, Corner) };

        Image Show(string caption) => Add<Image>(Frame(grid, caption), "Picture", x => x.Sprite = sprite);

        Show("Plain");
        Show("Keeps its shape").KeepAspect = true;
        var covering = Show("Covers all");
        (covering.KeepAspect, covering.Cover) = (true, true);
        Show("Sliced").Kind = ImageKind.Sliced;
        Show("Tiled").Kind = ImageKind.Tiled;
        foreach (var from in new[] { FillDirection.Left, FillDirection.Top, FillDirection.Clockwise })
        {
            var filled = Show($"Filled: {from}");
            (filled.Kind, filled.FillFrom, filled.FillAmount) = (ImageKind.Filled, from, 0.7f);
        }
        Add<RawImage>(Frame(grid, "A part of the texture"), "Picture", x => (x.Texture, x.UvRect) = (texture, new(0, 0, 0.5f, 0.5f)));

        var round = Show("Cut by a round mask").SceneObject;
        round.Transform.Parent!.SceneObject.AddComponent<RectMask>().Radius = 60;
        round.Rect.Stretch(-40, -40, -40, -40);

        var faded = Frame(grid, "Faded as a group");
        faded.AddComponent<CanvasGroup>().Alpha = 0.4f;
        Add<Image>(faded, "Picture", x => x.Sprite = sprite);

        var turned = Show("Turned and shrunk").Transform;
        (turned.LocalRotation, turned.LocalScale) = (Angles.ToRotation(new(0, 0, 12)), new Vector3(0.7f));

        var sorted = Frame(grid, "The first is on top");
        var first = Add<Image>(sorted, "First", x => x.Sprite = sprite).SceneObject;
        first.Rect.Stretch(0, 60, 120, 0);
        var canvas = first.AddComponent<Canvas>();
        (canvas.OverrideSorting, canvas.SortingOrder) = (true, 1);
        Add<Image>(sorted, "Second", x => (x.Sprite, x.Color) = (sprite, new Color(0.5f, 0.7f, 1))).SceneObject.Rect.Stretch(120, 0, 0, 60);
    }

    /// <summary>Adds a cell with a caption to the grid, and returns the frame above the caption.</summary>
    private static SceneObject Frame(SceneObject grid, string caption)
    {
        var cell = new SceneObject(caption, grid.Transform);
        Add<Label>(cell, "Caption", x => (x.Text, x.Style, x.Wraps) = (caption, "caption", false)).SceneObject.Rect.Stretch(top: 216);
        var frame = new SceneObject("Frame", cell.Transform);
        frame.Rect.Stretch(bottom: 52);
        return frame;
    }

    private static T Add<T>(SceneObject parent, string name, Action<T> setUp) where T : Component, new()
    {
        var item = new SceneObject(name, parent.Transform);
        item.Rect.Stretch();
        var component = item.AddComponent<T>();
        setUp(component);
        return component;
    }

    /// <summary>Draws a small round picture, which shows how it is stretched.</summary>
    private static Texture Tile()
    {
        using var picture = new RenderTexture(96, 96, 1);
        var painter = picture.Begin();
        painter.FillOval(new Rect(0, 0, 96, 96), new Color(0.95f, 0.68f, 0.31f));
        painter.FillOval(new Rect(8, 8, 80, 80), new Color(0.12f, 0.22f, 0.28f));
        painter.FillOval(new Rect(34, 30, 28, 36), new Color(1, 0.9f, 0.74f));
        picture.End();
        return picture.ReadBack();
    }
}
