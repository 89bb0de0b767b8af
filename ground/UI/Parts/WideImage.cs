using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// On a picture of a place that lies behind a whole screen: while more is seen than the screen, the place goes on to both sides, in a wide picture that
/// stands exactly where the upright one stood.
/// </summary>
[Requires(typeof(Image))]
public sealed class WideImage : Component
{
    private const float UprightHeight = 2340;

    /// <summary>That of all wide pictures, in units of the screen.</summary>
    private const float PictureWidth = 3460;

    private AssetHandle<Sprite> wide;
    private Sprite? upright;
    private Vector2 size;

    /// <summary>The picture is as high as the upright one, unless the window is wider than that.</summary>
    public static float Growth(Host host) => MathF.Max(1, (GameScreen.Width + 2 * host.Part<GameScreen>().Filled) / PictureWidth);

    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Show;
        Show();
    }

    protected override void OnDisabled()
    {
        Host.Part<GameScreen>().Resized -= Show;
        Narrow();
    }

    private void Show()
    {
        if (Host.Part<GameScreen>().Filled <= 0)
        {
            Narrow();
            return;
        }
        var (image, assets) = (GetComponent<Image>()!, Host.Part<AssetLibrary>());
        if (upright is not null || WidePlace.Find(assets, image.Sprite?.Name) is not { } address)
            return;
        upright = image.Sprite;
        wide = assets.Load<Sprite>(address);
        wide.WhenDone(_ => Widen());
    }

    private void Widen()
    {
        if (IsDestroyed || upright is null || wide.Result is not { } picture)
            return;
        (GetComponent<Image>()!.Sprite, size) = (picture, SceneObject.Rect.SizeDelta);
        var (own, height) = (SceneObject.Rect.Size, UprightHeight * Growth(Host));
        SceneObject.Rect.SizeDelta = size + new Vector2(height * picture.Size.X / picture.Size.Y, MathF.Max(height, own.Y)) - own;
    }

    private void Narrow()
    {
        if (upright is null)
            return;
        if (wide.Result is { } picture && ReferenceEquals(GetComponent<Image>()!.Sprite, picture))
            (GetComponent<Image>()!.Sprite, SceneObject.Rect.SizeDelta) = (upright, size);
        upright = null;
        Host.Part<AssetLibrary>().Release(wide);
        wide = default;
    }
}
