using System.Numerics;
using Brindle;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Widgets;

public sealed class PictureEffectTests : IDisposable
{
    private readonly Host host = new();

    public PictureEffectTests()
    {
        host.LogSink = x => Assert.Fail($"{x.Message} {x.Exception}");
        ContentFolder.Use(host, ContentFolder.Find());
    }

    public void Dispose() => host.Dispose();

    private SceneObject Open(string parts)
    {
        var root = ObjectCopier.Copy(host.Part<TemplateLibrary>().Parse($"<object><Canvas/>{parts}</object>"), null);
        host.Step();
        Draw();
        return root;
    }

    private byte[] Draw()
    {
        var size = host.Part<GameScreen>().Size;
        using var picture = new RenderTexture(size.X, size.Y, 1);
        host.Part<SceneRenderer>().DrawFrame(picture.Begin(Color.Black));
        picture.End();
        return picture.ReadPixels();
    }

    /// <summary>Red, green, blue of a pixel, from the lower left.</summary>
    private static (byte, byte, byte) At(byte[] pixels, Vector2 size, float x, float y)
    {
        var at = ((int)(size.Y - 1 - y) * (int)size.X + (int)x) * 4;
        return (pixels[at], pixels[at + 1], pixels[at + 2]);
    }

    /// <summary>Drawn with the painter's shapes, or as a mesh when another effect changes the picture, too.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("<MirroredImageEffect/>")]
    public void Corners_are_cut_and_never_by_more_than_half_a_side(string other)
    {
        Open($"""
            <object anchor="bottom-left" size="100 40"><Image color="#FF0000"/><RoundedCornersEffect m_RadiusLeftTop="0" m_RadiusRightTop="300"/>{other}</object>
            <object anchor="bottom-left" size="20 10" position="200 0"><Image/><RoundedCornersOutlineEffect/>{other}</object>
            <object anchor="bottom-left" size="60 60" position="300 0"><Image color="#00FF00"/><RoundedCornersOutlineEffect m_Width="8"/>{other}</object>
            """);
        var (pixels, size) = (Draw(), host.Part<GameScreen>().Size);
        Assert.Equal((0, 0, 0), At(pixels, size, 1, 1));
        Assert.Equal((255, 0, 0), At(pixels, size, 1, 38));
        Assert.Equal((255, 0, 0), At(pixels, size, 50, 20));
        Assert.Equal(((0, 0, 0), (255, 0, 0)), (At(pixels, size, 95, 37), At(pixels, size, 81, 37)));
        Assert.Equal((255, 255, 255), At(pixels, size, 210, 5));
        Assert.Equal((0, 255, 0), At(pixels, size, 303, 30));
        Assert.Equal((0, 0, 0), At(pixels, size, 330, 30));
    }

    [Fact]
    public void What_a_camera_drew_can_have_round_corners_too()
    {
        using var white = Texture.FromPixels(1, 1, [255, 255, 255, 255]);
        Open("""<object anchor="bottom-left" size="40 40"><RawImage/><RoundedCornersEffect m_RadiusLeftTop="0"/></object>""")
            .GetComponentInChildren<RawImage>()!.Texture = white;
        var (pixels, size) = (Draw(), host.Part<GameScreen>().Size);
        Assert.Equal(((0, 0, 0), (255, 255, 255), (255, 255, 255)), (At(pixels, size, 1, 1), At(pixels, size, 1, 38), At(pixels, size, 20, 20)));
    }

    [Fact]
    public void Pictures_that_are_filled_alike_share_one_rounded_material()
    {
        var root =
            Open("<object><Image/><RoundedCornersEffect/></object><object><Image/><RoundedCornersEffect/></object><object><Image/><RoundedCornersOutlineEffect/></object>");
        var cache = host.Part<RoundedCornersMaterialCache>();
        var effects = root.GetComponentsInChildren<RoundedCornersEffect>();
        Assert.Equal([2, 1], cache.Materials.Select(x => x.RefCount));
        for (var i = 0; i < 5; i++)
            effects[0].SetMaterialDirtySafe();
        Assert.Equal([2, 1], cache.Materials.Select(x => x.RefCount));
        effects[0].Enabled = false;
        Assert.Equal([1, 1], cache.Materials.Select(x => x.RefCount));
        root.DestroyNow();
        Assert.Empty(cache.Materials);
    }

    [Fact]
    public void A_gradient_has_its_ends_and_half_a_picture_becomes_a_whole_one()
    {
        Open("""
            <object anchor="bottom-left" size="100 100"><Image/><GradientHorizontalEffect gradient="#FF0000, #0000FF"/></object>
            <object anchor="bottom-left" size="100 100" position="200 0"><Image/><GradientVerticalEffect gradient="#FF0000, #0000FF" textureMaxSize="16"/></object>
            <object anchor="bottom-left" size="200 100" position="400 0"><Image/><GradientHorizontalEffect gradient="#FF0000, #0000FF"/><HorizontalMirroredImageEffect rightMirrorMode="horizontal"/></object>
            """);
        var (pixels, size) = (Draw(), host.Part<GameScreen>().Size);
        Assert.Equal(((255, 0, 0), (0, 0, 255)), (At(pixels, size, 0, 50), At(pixels, size, 99, 50)));
        Assert.Equal(((255, 0, 0), (0, 0, 255)), (At(pixels, size, 250, 0), At(pixels, size, 250, 99)));
        Assert.Equal(((255, 0, 0), (0, 0, 255), (255, 0, 0)), (At(pixels, size, 400, 50), At(pixels, size, 499, 50), At(pixels, size, 599, 50)));
    }
}
