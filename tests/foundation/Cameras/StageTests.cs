/*
 * Checks fading and drawing through stages, which are render textures with a layer of their own
 * handed out by RenderTextureProvider. RenderTextureFadeService moves an object's parts to a
 * stage's layer, shows the stage as one picture while it fades, and afterwards restores the layers
 * and releases the stage. The constructor ties the service to the host's late ticks, so fades
 * advance only through host.Step. Tests look at layers, at the provider's count of stages in use,
 * or at pixels that See reads from a drawn frame.
 */
using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Cameras;

public sealed class StageTests : IDisposable
{
    /// <summary>
    /// Pictures are drawn at a twentieth of the size, so 1080 by 2340 becomes 54 by 117 pixels and
    /// reading them back stays cheap.
    /// </summary>
    private const float Zoom = 0.05f;

    private readonly Host host = new();
    private readonly RenderTextureProvider provider = new();
    private readonly RenderTextureFadeService fades;
    private readonly Camera camera;

    public StageTests()
    {
        fades = new(provider);
        // Without this hook, host.Step would leave the fades standing still.
        host.On(FrameStep.LateTicks, fades.PostLateTick);
        host.Part<GameScreen>().PixelsPerUnit = Zoom;
        camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.BackgroundColor = Color.White;
        camera.Transform.Position = new(0, 0, -100);
        // The parts made by Figure lie on layers 7 and 8, so the camera must be told to see these
        // as well as the default one.
        camera.CullingMask = Layers.MaskOf(Layers.Default, 7, 8);
    }

    public void Dispose() => host.Dispose();

    private sealed class Block : WorldRenderer
    {
        protected override Rect Bounds => new(-200, -200, 400, 400);

        protected override void Draw(Painter painter) => painter.FillRect(Bounds, Color);
    }

    /// <summary>Two red squares that overlap in the middle; the second one is on a layer of its own.</summary>
    private static SceneObject Figure(string name, float y = 0)
    {
        // The squares are 400 wide around -100 and 100, so they cover -300 to 100 and -100 to 300
        // and overlap from -100 to 100. The root keeps the default layer, which differs from that
        // of both parts.
        var figure = new SceneObject(name);
        figure.Transform.LocalPosition = new(0, y, 0);
        foreach (var x in new[] { -100f, 100f })
        {
            var part = new SceneObject("Part", figure.Transform) { Layer = x < 0 ? 7 : 8 };
            part.Transform.LocalPosition = new(x, 0, 0);
            part.AddComponent<Block>().Color = new(1, 0, 0);
        }
        return figure;
    }

    /// <summary>
    /// Draws a frame into a small texture and returns the colours at places measured from the
    /// middle of the screen, with Y upwards.
    /// </summary>
    private Color[] See(params Vector2[] places)
    {
        var size = host.Part<GameScreen>().Size;
        using var picture = new RenderTexture(size.X, size.Y, Zoom);
        host.Part<SceneRenderer>().DrawFrame(picture.Begin(Color.Black));
        picture.End();
        var pixels = picture.ReadPixels();
        var width = (int)MathF.Round(size.X * Zoom);
        var height = pixels.Length / 4 / width;
        return [.. places.Select(place =>
        {
            // Rows are stored from the top, so Y is turned round, and each pixel takes four bytes.
            // On 1080 by 2340 the middle gives column 27 and row 117 - 1 - 58 = 58, so the index
            // is (58 * 54 + 27) * 4 = 12636.
            var at = ((height - 1 - (int)((place.Y + size.Y / 2) * Zoom)) * width + (int)((place.X + size.X / 2) * Zoom)) * 4;
            return new Color(pixels[at] / 255f, pixels[at + 1] / 255f, pixels[at + 2] / 255f, pixels[at + 3] / 255f);
        })];
    }

    [Theory]
    [InlineData(2340, false)]
    [InlineData(1920, false)]
    [InlineData(2340, true)]
    [InlineData(2340, false, 0.1f)]
    [InlineData(2340, false, 0.1f, true)]
    public void A_figure_of_overlapping_parts_fades_as_one_picture(float screenHeight, bool perspective, float bars = 0, bool hasMaterial = false)
    {
        camera.Viewport = new(bars, 0, 1 - 2 * bars, 1);
        host.Part<GameScreen>().FitTo(1080, screenHeight);
        camera.Orthographic = !perspective;
        // One world unit then equals one unit of the screen, so places given to See are also world
        // places.
        camera.OrthographicSize = screenHeight / 2;
        if (perspective)
            camera.FieldOfView = 2 * MathF.Atan(screenHeight / 2 / 100) * 180 / MathF.PI;

        var figure = Figure("Figure");
        // The middle lies in both squares, the side in the first alone, and the last place above
        // both at 300, where their upper edge is 200.
        var (middle, side, beside) = (Vector2.Zero, new Vector2(-250, 150), new Vector2(0, 300));
        host.Step(0.1);
        Assert.Equal([new(1, 0, 0), new(1, 0, 0), Color.White], See(middle, side, beside));

        var entry = fades.FadeOut(figure, camera, 1, 0, 100)!;
        entry.FullScreenRenderer.SharedMaterial = hasMaterial ? host.Part<PlainMaterial>().Value : null;
        Assert.Equal([new(1, 0, 0), new(1, 0, 0), Color.White], See(middle, side, beside));
        // The first of these six steps only starts the fade, so 0.5 of its 1 second has passed
        // afterwards.
        for (var i = 0; i < 6; i++)
            host.Step(0.1);
        var seen = See(middle, side, beside);
        // Squares faded one by one would let 0.5 * 0.5 = 0.25 of the white through where they
        // overlap and 0.5 elsewhere. As one picture, both places show the same 0.5.
        Assert.Equal(seen[0], seen[1]);
        Assert.Equal((1, Color.White), (seen[0].R, seen[2]));
        Assert.Equal(0.5f, seen[0].G, 0.02f);

        // Joins the figure during the fade and takes over the layer the root has at that moment.
        // It must come back to the root's layer together with the others.
        var newcomer = new SceneObject("Hat", figure.Transform) { Layer = figure.Layer };
        entry.OnComplete += () => figure.SetActive(false);
        for (var i = 0; i < 6; i++)
            host.Step(0.1);
        Assert.Equal((true, 0, 7, 8),
            (entry.Finished, provider.Count, figure.Transform.GetChild(0).SceneObject.Layer, figure.Transform.GetChild(1).SceneObject.Layer));
        Assert.Equal(figure.Layer, newcomer.Layer);
        Assert.Equal(Color.White, See(middle)[0]);
    }

    [Fact]
    public void Fade_outs_that_begin_together_share_a_stage_unless_another_camera_sees_them()
    {
        var (first, second, third, late) = (Figure("First"), Figure("Second", 500), Figure("Third"), Figure("Late"));
        var other = new SceneObject("Other").AddComponent<Camera>();
        var told = new List<string>();
        var entry = fades.FadeOut(first, camera, 1, 3, 5)!;
        entry.OnAdded += () => told.Add("added");
        entry.OnComplete += () => told.Add("gone");
        // Nearly the same length, the same camera and no frame in between, so the second object
        // joins the first one's entry.
        Assert.Same(entry, fades.FadeOut(second, camera, 1.04f, 4, 2));
        entry.AddStartListener(() => told.Add("started"));
        Assert.NotSame(entry, fades.FadeOut(third, other, 1, 0, 0));
        // The shared entry takes the larger of each sorting value, 4 from the second call and 5
        // from the first. The count is 2 because the other camera needed a stage of its own.
        Assert.Equal((4, 5, 2), (entry.FullScreenRenderer.SortingLayerID, entry.FullScreenRenderer.SortingOrder, provider.Count));
        host.Step(0.06);
        // The shared entry has started by now, so it takes in nobody else.
        Assert.NotSame(entry, fades.FadeOut(late, camera, 1, 0, 0));

        var gone = new SceneObject("Gone").AddComponent<Block>();
        entry.OnComplete += () => told.Add($"{gone.Name} hears nothing more");
        // One of the two fading objects vanishes halfway, and the entry must still finish, tell
        // its listeners in order and give back its stage.
        second.DestroyNow();
        for (var i = 0; i < 12; i++)
            host.Step(0.1);
        Assert.Equal(["added", "started", "gone", "Gone hears nothing more"], told);
        Assert.Equal(0, provider.Count);
    }

    [Fact]
    public void A_new_fade_ends_the_one_before_and_whoever_awaits_it_goes_on()
    {
        var figure = Figure("Figure");
        var gone = 0;
        var fadeOut = fades.FadeOut(figure, camera, 0.2f, 0, 0)!;
        fadeOut.OnComplete += () => gone++;
        var started = false;
        var fadeIn = fades.FadeIn(figure, camera, 0, 0, 0)!;
        fadeIn.AddStartListener(() => started = true);
        var task = fadeIn.Task;
        // The old fade is completed within the FadeIn call, but its stage is still held, hence a
        // count of 2. The new one starts only with the next frame.
        Assert.Equal((1, 2, false), (gone, provider.Count, started));
        host.Step(0.1);
        // Even a fade of length 0 takes one frame to start and another to end.
        Assert.Equal((true, false), (started, task.IsCompleted));
        host.Step(0.1);
        Assert.True(task.IsCompleted);
        Assert.False(fades.IsFading(figure));
        host.Step(0.1);
        host.Step(0.1);
        Assert.Equal((1, 0), (gone, provider.Count));
    }

    [Fact]
    public void Whoever_hears_of_the_end_may_let_the_objects_fade_in_again()
    {
        var (first, second) = (Figure("First"), Figure("Second"));
        var entry = fades.FadeOut(first, camera, 0.2f, 0, 0)!;
        Assert.Same(entry, fades.FadeOut(second, camera, 0.2f, 0, 0));
        // The listener asks for a new fade while the old one is still being wound up. Both layers
        // must be 0 in the end, so the new fade must not remember the old stage's layer as the
        // object's own.
        entry.OnComplete += () => fades.FadeIn(second, camera, 0.2f, 0, 0);
        for (var i = 0; i < 10; i++)
            host.Step(0.1);
        Assert.Equal((0, 0, 0), (provider.Count, first.Layer, second.Layer));
    }

    [Theory]
    [InlineData(false, 0.5f, 1)]
    [InlineData(false, 1, 0.5f)]
    [InlineData(true, 0.5f, 1)]
    [InlineData(true, 1, 0.5f)]
    public void An_object_and_a_part_of_it_can_fade_at_the_same_time(bool partFirst, float first, float second)
    {
        var figure = Figure("Figure");
        var part = figure.Transform.GetChild(0).SceneObject;
        fades.FadeIn(partFirst ? part : figure, camera, first, 0, 0);
        host.Step(0.1);
        var last = fades.FadeIn(partFirst ? figure : part, camera, second, 0, 0)!;
        for (var i = 0; i < 7; i++)
            host.Step(0.1);
        Assert.Equal(1, provider.Count);
        // The first fade uses layer 20 and the second 19. After 0.8 seconds the shorter one is
        // over, and the part must lie on the layer of the one still running. With lengths 0.5 and
        // 1 that is 19.
        Assert.Equal(last.Finished ? 20 : 19, part.Layer);
        for (var i = 0; i < 7; i++)
            host.Step(0.1);
        Assert.Equal((0, 7), (figure.Layer, part.Layer));
    }

    [Fact]
    public void Eight_stages_exist_and_the_ninth_is_refused()
    {
        var stages = Enumerable.Range(0, 8).Select(_ => provider.Create((1080, 2340))!).ToArray();
        // Layers are given out downwards from 20, so the stage with index 3 has layer 17.
        Assert.Equal([20, 19, 18, 17, 16, 15, 14, 13], stages.Select(x => x.SceneObjectLayer));
        Assert.Null(provider.Create((1080, 2340)));
        Assert.Null(fades.FadeIn(Figure("Figure"), camera, 1, 0, 0));

        // A stage in use refuses Dispose; it is given back with Release. A second Release does
        // nothing, so the event is raised once, and the next stage takes the freed place 3.
        Assert.Throws<InvalidOperationException>(stages[3].Dispose);
        var released = 0;
        stages[3].OnWillRelease += () => released++;
        stages[3].Release();
        stages[3].Release();
        Assert.Equal((1, 3), (released, provider.Create((10, 10))!.Layer));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_quad_can_fill_what_a_camera_sees(bool perspective)
    {
        camera.Orthographic = !perspective;
        camera.Transform.Position = default;
        var quad = new SceneObject("Quad").AddComponent<MeshRenderer>();
        quad.Transform.Position = new(0, 0, 50);
        (quad.Mesh, quad.Color) = (provider.GetOrCreateFullScreenMesh(camera, 50), new(1, 0, 0));
        host.Step();
        Assert.All(See(new(-530, -1150), new(530, 1150), new(530, -1150)), x => Assert.Equal(new(1, 0, 0), x));
        // The provider keeps the first mesh it made and returns it for another camera and another
        // distance too.
        Assert.Same(quad.Mesh, provider.GetOrCreateFullScreenMesh(new SceneObject("Other").AddComponent<Camera>(), 7));

        quad.Mesh = RenderTextureProvider.CreateQuadMesh(new(4, 2, 0), Matrix4x4.CreateScale(3));
        // 4 by 2 scaled by 3 is 12 by 6, laid around the origin.
        Assert.Equal(new(-6, -3, 12, 6), quad.Mesh.Bounds);
    }

    [Fact]
    public void Objects_and_cameras_can_keep_their_layers()
    {
        var stage = provider.Create((100, 100))!;
        var (root, child, grandchild) = Family();
        var keeps = child.AddComponent<RuntimeRenderTextureSceneObjectLayerOverride>();
        // Spares the child alone, so the grandchild below it is still moved to 20. The recursive
        // setting further down spares the whole branch.
        keeps.DontAutomaticallySetLayer = true;
        stage.SetCullingLayerForSceneObject(root, recursively: true);
        Assert.Equal((20, 0, 20), (root.Layer, child.Layer, grandchild.Layer));
        grandchild.Layer = 0;
        keeps.DontAutomaticallySetLayerRecursively = true;
        stage.SetCullingLayerForSceneObject(root, recursively: true);
        Assert.Equal(0, grandchild.Layer);

        var own = camera.SceneObject.AddComponent<RuntimeRenderTextureCameraOverride>();
        own.DontApplyLayerToCameraCullingMask = own.ApplyCullingMaskToCamerasInStack = true;
        var overlay = new SceneObject("Overlay").AddComponent<Camera>();
        camera.Stack.Add(overlay);
        var mask = camera.CullingMask;
        stage.UseExternalCameraForRender(camera);
        // The camera with the override keeps its mask but still draws into the stage's texture,
        // while the overlay in its stack sees layer 20 alone.
        Assert.Equal((mask, 1 << 20, stage.AttachedRenderTexture), (camera.CullingMask, overlay.CullingMask, camera.TargetTexture));
        stage.Release();
        Assert.Null(camera.TargetTexture);

        static (SceneObject, SceneObject, SceneObject) Family()
        {
            var root = new SceneObject("Root");
            var child = new SceneObject("Child", root.Transform);
            return (root, child, new SceneObject("Grandchild", child.Transform));
        }
    }

    [Fact]
    public void An_image_shows_a_stage_until_the_stage_goes()
    {
        var image = new SceneObject("Image");
        image.AddComponent<RectTransform>();
        var controller = image.AddComponent<RuntimeRenderTextureRawImageController>();
        controller.Graphic = image.AddComponent<RawImage>();
        var stage = provider.Create((100, 200))!;
        stage.CreateRenderTextureCameraFrom(camera);
        controller.RuntimeRenderTextureData = stage;
        camera.Viewport = new(0.1f, 0, 0.8f, 1);
        host.Step();
        // The image shows just the part of the texture that the camera's viewport covers, here 0.1
        // to 0.9 across.
        Assert.Equal((stage.AttachedRenderTexture, true, camera.Viewport), (controller.Graphic.Texture, controller.Graphic.Enabled, controller.Graphic.UvRect));
        stage.Release();
        // No step runs after Release, so the controller must react to the stage's release itself.
        Assert.Equal((null, false), (controller.Graphic.Texture, controller.Graphic.Enabled));
    }
}
