/*
 * Checks how cameras and canvases are fitted to the screen, and how cameras are stacked and made
 * to follow each other. The size calculations are called directly with numbers, while the
 * components are placed on scene objects and take effect when the host runs a step. That is why
 * the gate and follower tests change a camera, step, and only then compare.
 */
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Cameras;

public sealed class ScreenFittingTests : IDisposable
{
    private readonly Host host = new();

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Height over width is kept between 16:9 and 19.5:9. A height of 2400 is cut to 1080 * 19.5 /
    /// 9 = 2340, a width of 1536 to 2048 * 9 / 16 = 1152, and 1080 by 2000 lies between and stays.
    /// </summary>
    [Theory]
    [InlineData(1080, 1920, 1080, 1920)]
    [InlineData(1080, 2400, 1080, 2340)]
    [InlineData(1536, 2048, 1152, 2048)]
    [InlineData(1080, 2000, 1080, 2000)]
    public void Sizes_are_cut_to_the_supported_shapes(int width, int height, int expectedWidth, int expectedHeight) =>
        Assert.Equal((expectedWidth, expectedHeight), CameraUtility.GetClampedReferenceSize((width, height)));

    /// <summary>
    /// In the first case only 1152 of the 1536 count, and 1152 / 1152 = 1. For 540 by 2340 the
    /// ratios are 0.5 across and 1 upwards: Expand takes the smaller, Shrink the larger. A mode
    /// outside the enum gives 0.
    /// </summary>
    [Theory]
    [InlineData(ScreenMatch.MatchWidthOrHeight, 0, 1536, 2048, 1152, 2048, 1)]
    [InlineData(ScreenMatch.MatchWidthOrHeight, 1, 1080, 2340, 1080, 2340, 1)]
    [InlineData(ScreenMatch.MatchWidthOrHeight, 0.5f, 540, 1170, 1080, 2340, 0.5f)]
    [InlineData(ScreenMatch.Expand, 0, 540, 2340, 1080, 2340, 0.5f)]
    [InlineData(ScreenMatch.Shrink, 0, 540, 2340, 1080, 2340, 1)]
    [InlineData((ScreenMatch)3, 0, 540, 2340, 1080, 2340, 0)]
    public void Canvases_scale_by_the_part_of_the_screen_that_is_used(ScreenMatch mode, float match, int width, int height, int rw, int rh, float expected) =>
        Assert.Equal(expected, CameraUtility.GetClampedScaleFactor(mode, match, (width, height), (rw, rh)), 1e-4f);

    [Fact]
    public void A_gate_keeps_the_shape_of_what_the_camera_draws_to()
    {
        host.Part<GameScreen>().FitTo(1080, 1950);
        var gate = new SceneObject("Camera").AddComponent<Camera>().SceneObject.AddComponent<ClampedCameraGate>();
        host.Step();
        var camera = gate.EngineCamera!;
        Assert.Equal(1080f / 1950, camera.Aspect, 1e-5f);
        using var texture = new RenderTexture(1600, 900);
        camera.TargetTexture = texture;
        host.Step();
        Assert.Equal((new Rect(0, 0, 1, 1), 1600f / 900), (camera.Viewport, camera.Aspect));
    }

    [Fact]
    public void Cameras_lie_on_the_main_one_once_each()
    {
        // The main camera must exist before the manager is initialised, because the manager looks
        // it up then.
        var main = new SceneObject("Main").AddComponent<MainGameCamera>();
        var manager = new CameraManager();
        manager.InitializeOnEntryAsync(default);
        Assert.Same(main, manager.MainGameCamera);

        var (first, index) = manager.CreateTemporaryUICameraStack();
        // CreateTemporaryUICameraStack has already put the first camera on the stack at 0, so
        // pushing it again returns -1 and adds nothing. The next camera therefore gets index 1.
        Assert.Equal((0, -1, 1), (index, main.PushToStack(first), manager.CreateTemporaryUICameraStack().StackIndex));
        main.PopFromStack(first);
        Assert.DoesNotContain(first, main.EngineCamera.Stack);
    }

    [Fact]
    public void A_camera_follows_another_ones_place_and_lens()
    {
        var source = new SceneObject("Source").AddComponent<Camera>();
        var target = new SceneObject("Target").AddComponent<Camera>();
        var follower = target.SceneObject.AddComponent<CameraSynchronizer>();
        (follower.SourceCamera, follower.TargetCamera) = (source, target);
        source.Transform.Position = new(1, 2, 3);
        source.OrthographicSize = 9;
        host.Step();
        Assert.Equal((source.Transform.Position, 9), (target.Transform.Position, target.OrthographicSize));

        source.UsesPhysicalLens = true;
        source.Lens = source.Lens with { FocalLength = 12 };
        host.Step();
        // At 90 degrees half the picture is as high as the focal length is long. The angle comes
        // from a tangent, so it is rounded before the comparison.
        Assert.Equal((source.Lens, 90), (target.Lens, MathF.Round(target.FieldOfView)));
    }
}
