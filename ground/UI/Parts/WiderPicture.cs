using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>On a picture that ends where the screen does: while a wide window shows more, a wider picture takes its place, loaded only then.</summary>
[Requires(typeof(Image))]
public abstract class WiderPicture : Component
{
    private AssetHandle<Sprite> wide;
    private Sprite? upright;
    private Vector2 size;

    protected Image Image => GetComponent<Image>()!;

    /// <summary>The address of the wider picture; none keeps the upright one.</summary>
    protected abstract string? FindWider();

    /// <param name="own">That of the upright picture.</param>
    /// <param name="proportion">Of the wider picture: its width by its height.</param>
    protected abstract Vector2 SizeOfWider(Vector2 own, float proportion);

    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Fit;
        Fit();
    }

    protected override void OnDisabled()
    {
        Host.Part<GameScreen>().Resized -= Fit;
        Narrow();
    }

    protected virtual void Fit()
    {
        if (Host.Part<GameScreen>().Filled <= 0)
            Narrow();
        else if (upright is null && FindWider() is { } address)
        {
            upright = Image.Sprite;
            wide = Host.Part<AssetLibrary>().Load<Sprite>(address);
            wide.WhenDone(_ => Widen());
        }
    }

    private void Widen()
    {
        if (IsDestroyed || upright is null || wide.Result is not { } picture)
            return;
        var own = SceneObject.Rect.Size;
        (Image.Sprite, size) = (picture, SceneObject.Rect.SizeDelta);
        SceneObject.Rect.SizeDelta = size + SizeOfWider(own, picture.Size.X / picture.Size.Y) - own;
    }

    private void Narrow()
    {
        if (upright is null)
            return;
        // Somebody may have put another picture there meanwhile.
        if (wide.Result is { } picture && ReferenceEquals(Image.Sprite, picture))
            (Image.Sprite, SceneObject.Rect.SizeDelta) = (upright, size);
        upright = null;
        Host.Part<AssetLibrary>().Release(wide);
        wide = default;
    }
}
