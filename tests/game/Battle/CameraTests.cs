using System.Numerics;
using Brindle.Battle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class CameraTests : IDisposable
{
    private readonly Host host = new();
    private readonly Camera camera;
    private readonly BattleCameraController controller;
    private readonly ParallaxBackground background;

    public CameraTests()
    {
        camera = ObjectCopier.Copy(host.Part<TemplateLibrary>()
            .Parse("""<object size="0 0" position="0 2"><Camera size="5"/> <BattleCameraController/></object>"""), null).GetComponent<Camera>()!;
        camera.Aspect = 1;
        controller = camera.GetComponent<BattleCameraController>()!;
        background = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse("""
            <object size="1 1"><ParallaxBackground backgroundTint="@tint"/>
              <object name="Far" size="16 30"><ParallaxBackgroundComponent parallaxValue="0.5"/></object>
              <object name="Near" size="20 20"><ParallaxBackgroundComponent/></object>
              <object id="tint" name="Tint"><Image/></object>
            </object>
            """), null).GetComponent<ParallaxBackground>()!;
        background.Initialize(camera);
    }

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_pan_stops_where_the_backdrop_ends_takes_the_far_layers_along_and_comes_back_exactly()
    {
        var (start, far) = (camera.Transform.Position, background.Transform.Find("Far")!);
        var config = new AnimationConfig { ToTargetPanDuration = 0.4f, AtTargetDelayTime = 1, FromTargetPanDuration = 0.4f };
        controller.DoPan(config, new(50, 4), background, 2);
        controller.DoPan(config, new(-50, 0), background, 2);
        host.Run(0.4);

        // The background moves half as far as the camera, so that the camera can move farther.
        Assert.Equal(4, camera.Transform.Position.Y, 0.001f);
        Assert.InRange(camera.Transform.Position.X, 3f, 5f);
        Assert.Equal((camera.Transform.Position.X / 2, 1f), (far.Position.X, far.Position.Y));
        host.Run(0.6);
        Assert.Equal((start, Vector3.Zero), (camera.Transform.Position, far.Position));
    }

    [Fact]
    public void A_pan_in_a_wide_window_keeps_the_fighters_in_the_middle()
    {
        (camera.Viewport, camera.Aspect) = (new(-1, 0, 3, 1), 3);
        controller.DoPan(new() { ToTargetPanDuration = 0.2f, AtTargetDelayTime = 1 }, new(0, 4), background, 1);
        host.Run(0.4);
        Assert.Equal((0, 4), (camera.Transform.Position.X, camera.Transform.Position.Y));
    }

    [Fact]
    public void Shakes_and_zooms_end_where_they_began_even_at_once_with_a_pan()
    {
        var start = camera.Transform.Position;
        controller.DoZoom(new() { AmountToZoom = 2, ZoomInDuration = 0.2f, TimeZoomedIn = 0.2f, ZoomOutDuration = 0.2f }, 1);
        controller.DoPan(new() { ToTargetPanDuration = 0.3f, FromTargetPanDuration = 0.3f }, new(1, 2), background, 1);
        controller.DoShake(new() { shakeStrength = new(0.5f, 0), shakeDuration = 0.5f, tweenCurve = AnimationCurve.Parse("0:0 0.5:1 1:0") }, 1);
        host.Run(0.3);
        Assert.Equal(2.5f, camera.OrthographicSize);
        Assert.True(controller.IsMoving);
        host.Run(0.8);
        Assert.Equal((start, 5f, false), (camera.Transform.Position, camera.OrthographicSize, controller.IsMoving));
    }
}
