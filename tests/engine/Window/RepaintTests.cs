/*
 * Compares screens on which only changed parts were painted with the same screens painted whole,
 * in memory and with OpenGL. The random tests draw changes from a seeded Random, apply them
 * through Change, let the host or the window run a frame and then compare, so a failure comes
 * again in the same round. RepaintCheck serves the tests that step the host; the window test takes
 * two pictures itself by way of Display.RepaintsAll. Two further tests look at a pixel or a
 * texture that the OpenGL painter leaves.
 */
using System.Numerics;
using Nightlore.Engine;
using SkiaSharp;
using Xunit;

namespace Nightlore.Tests.Window;

/// <summary>Painting only what changed gives the same picture as painting everything.</summary>
public sealed class RepaintTests
{
    [Theory]
    [InlineData(RenderBackend.Memory, "Canvas")]
    [InlineData(RenderBackend.Memory, "Panels")]
    [InlineData(RenderBackend.Memory, "Text styles")]
    [InlineData(RenderBackend.OpenGl, "Canvas")]
    public void Whatever_changes_looks_as_if_everything_were_painted(RenderBackend painting, string page)
    {
        using var host = new Host { LogSink = static _ => { } };
        // Only the OpenGL case needs a window; the memory cases step the host alone.
        using var window = painting == RenderBackend.OpenGl ? new GameWindow(host, new() { Offscreen = true, Painting = painting }) : null;
        ContentFolder.Use(host, ContentFolder.Find());
        host.Part<GalleryPages>().Open(page);
        host.Step();
        AddStage(host);
        var random = new Random(GalleryScene.Seed);
        // The check is made after AddStage has stepped the host, so the rounds begin with a screen
        // that already holds the stage.
        using var check = new RepaintCheck(host);
        for (var i = 0; i < 60; i++)
        {
            var what = Change(host, random);
            host.Step();
            // FindDifference gives null when the pictures agree. Round and changes stand on both
            // sides, so that a failure message names them.
            Assert.Equal((i, what, null), (i, what, check.FindDifference()));
        }
    }

    /// <summary>Only changed parts are copied into the window, too. It may have bars beside an upright screen, and show it enlarged.</summary>
    [Theory]
    [InlineData(540, 1170)]
    [InlineData(700, 1170)]
    [InlineData(901, 1501)]
    public void What_changes_reaches_the_window(int width, int height)
    {
        using var host = new Host { LogSink = static _ => { } };
        ContentFolder.Use(host, ContentFolder.Find());
        using var window = new GameWindow(host, new() { Offscreen = true, Painting = RenderBackend.Memory, Size = (width, height) });
        host.Part<GalleryPages>().Open("Canvas");
        var display = host.Part<Display>();
        var random = new Random(4);
        for (var i = 0; i < 30; i++)
        {
            var what = Change(host, random);
            window.RunFrame(1 / 60.0);
            var shown = TakePicture();
            // RepaintsAll holds for the second picture alone. Left on, it would have the next
            // frame painted whole, and the test would no longer see what partial painting leaves
            // out.
            display.RepaintsAll = true;
            var anew = TakePicture();
            display.RepaintsAll = false;
            // Counts the bytes that are more than 1 apart, so 128 beside 129 passes and 128 beside
            // 130 doesn't. Bytes are subtracted as int, so a smaller first one gives a negative
            // number and doesn't wrap.
            Assert.Equal((i, what, 0), (i, what, shown.Zip(anew).Count(static x => Math.Abs(x.First - x.Second) > 1)));
        }

        byte[] TakePicture()
        {
            byte[] pixels = [];
            // The pixels are handed over inside the callback, so this relies on its having run by
            // the time TakePicture returns.
            window.TakePicture(x => pixels = x.ReadPixels());
            return pixels;
        }
    }

    /// <summary>The clip's edges are between two pixels. Once everything is painted, once only a few rows.</summary>
    [Fact]
    public void With_OpenGL_what_fills_its_clip_ends_where_the_clip_does()
    {
        using var host = new Host { LogSink = static _ => { } };
        using var window = new GameWindow(host, new() { Offscreen = true, Painting = RenderBackend.OpenGl, Size = (540, 1170) });
        using var painter = new CanvasPainter();
        uint Paint(SKRectI part)
        {
            var info = new SKImageInfo(540, 1170, SKColorType.Rgba8888, SKAlphaType.Premul);
            using var surface = SKSurface.Create(host.Part<Display>().Context!, true, info);
            surface.Canvas.Clear();
            surface.Canvas.ClipRect(part);
            painter.Begin(surface.Canvas, new(0, 0, 540, 1170), 0.5f, hasGpu: true);
            // The surface is 2340 units high at 0.5 pixels a unit, and y goes up, so the top edge
            // at 1486.5 lies at pixel (2340 - 1486.5) * 0.5 = 426.75. The middle of row 426 is
            // above that, so the pixel read below stays clear.
            var rect = new Rect(338, 1366.5f, 176, 120);
            painter.ClipRect(rect);
            painter.FillRect(rect, Color.White);
            painter.End();
            using var row = new SKBitmap(info.WithSize(1, 1));
            Assert.True(surface.ReadPixels(row.Info, row.GetPixels(), row.RowBytes, 200, 426));
            return row.GetPixel(0, 0).Alpha;
        }
        // The second part takes in rows 423 to 426 and columns 40 to 339, so the pixel at 200, 426
        // is in its last row.
        Assert.Equal((0u, 0u), (Paint(new(0, 0, 540, 1170)), Paint(new(40, 423, 340, 427))));
    }

    [Fact]
    public void With_OpenGL_a_border_looks_the_same_whatever_was_drawn_before()
    {
        using var host = new Host { LogSink = static _ => { } };
        using var window = new GameWindow(host, new() { Offscreen = true, Painting = RenderBackend.OpenGl, Size = (270, 480) });
        using var picture = new RenderTexture(host.Part<Display>(), 100, 100, 1);
        byte[] Paint(bool withLine)
        {
            var painter = picture.Begin();
            // A clear line adds nothing to see, so a difference can come only from what drawing it
            // leaves behind.
            if (withLine)
                painter.DrawLine(new(0, 0), new(1, 1), 1, Color.Clear);
            painter.Translate(new(50, 50));
            painter.Rotate(71);
            painter.DrawBorder(new(-32, -18, 64, 36), 18, 1, Color.White);
            picture.End();
            return picture.ReadPixels();
        }
        Assert.Equal(Paint(withLine: false), Paint(withLine: true));
    }

    /// <summary>The blur of a shadow stays as high as wide even when its object is scaled flat.</summary>
    [Fact]
    public void What_folds_up_leaves_nothing_of_its_shadow()
    {
        using var scene = GalleryScene.Open("Canvas");
        var shade = new SceneObject("Shade", scene.Object("Plain").Transform);
        shade.Rect.SizeDelta = new(200, 200);
        shade.AddComponent<Shade>();
        using var check = new RepaintCheck(scene.Host);
        // Steps of 0.125 are exact in a float, so the ninth height is exactly 0 and the wholly
        // flat shade is checked too.
        for (var height = 1f; height >= 0; height -= 0.125f)
        {
            shade.Transform.LocalScale = new(1, height, 1);
            scene.Host.Step();
            Assert.Equal((height, null), (height, check.FindDifference()));
        }
    }

    [Fact]
    public void A_still_screen_is_not_painted_and_one_word_costs_its_place()
    {
        using var scene = GalleryScene.Open("Canvas");
        var label = scene.Find<Label>("Plain/Caption");
        using var check = new RepaintCheck(scene.Host);
        scene.Host.Step();
        Assert.Equal(540 * 1170, check.PaintedPixels);
        scene.Host.Step();
        Assert.Equal(0, check.PaintedPixels);
        label.Text = "Other";
        scene.Host.Step();
        // The lower bound shows that the word was painted, the upper one that less than 2 percent
        // of the 631,800 pixels were.
        Assert.InRange(check.PaintedPixels, 100, 10_000);
    }

    [Fact]
    public void All_that_a_label_can_change_is_seen_at_once()
    {
        using var scene = GalleryScene.Open("Canvas");
        var label = scene.Find<Label>("Plain/Caption");
        using var check = new RepaintCheck(scene.Host);
        scene.Host.Step();
        (string, Action)[] changes =
        [
            ("outline", () => label.Outline = new(Color.Black, 6)),
            ("shadow", () => label.Shadow = new(Color.Black, new(20, -40), 9)),
            ("gradient", () => label.Gradient = Gradient.Vertical(Color.White, Color.Black)),
            ("flags", () => label.Flags = TextFlags.Bold | TextFlags.Underline),
            ("size", () => label.FontSize = 51),
            ("spacing", () => label.CharacterSpacing = 3),
            ("align", () => label.Align = TextAlign.Right),
            ("margin", () => label.Margin = new(9, 9, 9, 9)),
            ("letters", () => label.MaxVisibleCharacters = 3),
            ("colour", () => label.Color = new(1, 0.5f, 0)),
        ];
        // The changes add up: the label keeps its outline while the shadow is tried, and so on.
        // Each has to paint something and to match the whole picture, as a property that asked for
        // no painting would leave the old label on the screen.
        foreach (var (what, change) in changes)
        {
            change();
            scene.Host.Step();
            var isPainted = check.PaintedPixels > 0;
            Assert.Equal((what, true, null), (what, isPainted, check.FindDifference()));
        }
    }

    /// <summary>A camera draws something into a texture, which the screen shows.</summary>
    private static void AddStage(Host host)
    {
        var texture = new RenderTexture(400, 400);
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        (camera.TargetTexture, camera.OrthographicSize, camera.CullingMask, camera.BackgroundColor) = (texture, 200, 1 << 9, new(0, 0.2f, 0.3f, 0.5f));
        var world = new SceneObject("World");
        for (var i = 0; i < 5; i++)
        {
            // Layer 9 matches the camera's mask of 1 << 9. The quads measure 80 by 80 and lie 60
            // and 40 apart, so neighbours overlap and their order shows in the picture.
            var item = new SceneObject("Thing", world.Transform) { Layer = 9 };
            var mesh = new Mesh();
            mesh.AddQuad(new(-40, -40, 80, 80), new(0, 0, 1, 1), new Color(1, 0.2f * i, 0));
            item.AddComponent<MeshRenderer>().Mesh = mesh;
            item.Transform.LocalPosition = new(60 * i - 120, 40 * i - 80, 5);
        }
        var canvas = new SceneObject("Stage");
        canvas.AddComponent<RectTransform>();
        canvas.AddComponent<Engine.Canvas>().SortingOrder = 5;
        var shown = new SceneObject("Shown", canvas.Transform);
        shown.Rect.SizeDelta = new(400, 400);
        shown.AddComponent<RawImage>().Texture = texture;
        host.Step();
    }

    /// <summary>
    /// Makes one to three random changes and joins their descriptions, as in "Caption 7, Shown 0,
    /// ". The candidates are gathered once per call and leave out roots, since a change of sibling
    /// index needs a parent.
    /// </summary>
    private static string Change(Host host, Random random)
    {
        var all = host.Scenes.All.SelectMany(x => x.Roots).SelectMany(x => x.GetComponentsInChildren<Transform>()).Where(x => x.Parent is not null).ToArray();
        var what = "";
        for (var changes = random.Next(1, 4); changes > 0; changes--)
            what += Change(all[random.Next(all.Length)], random.Next(9), random);
        return what;
    }

    /// <summary>
    /// Applies one kind of change, 0 to 8. Kinds 6 to 8 ask for a Drawable, a Label or a
    /// RectTransform and do nothing without one, yet the kind is still named, so a description may
    /// stand for no change.
    /// </summary>
    private static string Change(Transform item, int kind, Random random)
    {
        switch (kind)
        {
            case 0:
                item.LocalPosition += new Vector3(random.Next(-30, 30), random.Next(-30, 30), 0);
                break;
            case 1:
                item.LocalRotation = Angles.ToRotation(new(0, 0, random.Next(360)));
                break;
            case 2:
                // The factor runs from 0.5 to just under 1.5, so this kind never scales an item
                // away.
                item.LocalScale = new(0.5f + random.NextSingle());
                break;
            case 3:
                item.SceneObject.SetActive(!item.SceneObject.ActiveSelf);
                break;
            case 4:
                item.SiblingIndex = random.Next(item.Parent!.ChildCount);
                break;
            // An item that already has a group keeps it, so a repeated pick changes its alpha and
            // adds no second one.
            case 5:
                (item.SceneObject.GetComponent<CanvasGroup>() ?? item.SceneObject.AddComponent<CanvasGroup>()).Alpha = random.NextSingle();
                break;
            case 6 when item.SceneObject.GetComponent<Drawable>() is { } drawable:
                drawable.Color = new(random.NextSingle(), random.NextSingle(), random.NextSingle(), random.NextSingle());
                break;
            case 7 when item.SceneObject.GetComponent<Label>() is { } label:
                label.Text += " more";
                break;
            case 8 when item is RectTransform:
                (item.SceneObject.GetComponent<RectMask>() ?? item.SceneObject.AddComponent<RectMask>()).Radius = random.Next(40);
                break;
        }
        return $"{item.Name} {kind}, ";
    }

    private sealed class Shade : Graphic
    {
        /// <summary>
        /// The shadow is drawn beyond the rectangle, so the bounds are grown to take it in.
        /// </summary>
        protected internal override Rect Bounds => Rect.Rect.Grow(200);

        protected internal override void Draw(Painter painter) => painter.DrawShadow(Rect.Rect, new(20), 80, Color.White);
    }
}
