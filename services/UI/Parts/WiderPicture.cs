using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// On a picture that ends where the screen does: while a wide window shows more, a wider picture takes its place. A window that has room for it holds it ready:
/// else, whatever comes back to the whole window would end in its middle at first.
/// </summary>
[Requires(typeof(Image))]
public abstract class WiderPicture : Component
{
    private AssetHandle<Sprite> wide;
    private string? held;
    private Sprite? upright;
    private Sprite? shown;
    private bool wasWide;
    private Vector2 size;

    protected Image Image => GetComponent<Image>()!;

    /// <summary>The window shows more than the upright picture.</summary>
    protected virtual bool IsWide => Host.Part<GameScreen>().Filled > 0;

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
        Hold(null);
    }

    protected override void OnLateUpdate()
    {
        if (ReferenceEquals(Image.Sprite, shown) && IsWide == wasWide)
            return;
        // Other code has changed the picture, or moved it to a column.
        Narrow();
        Fit();
    }

    protected virtual void Fit()
    {
        wasWide = IsWide;
        if (!wasWide)
            Narrow();
        if (upright is not null)
            return;
        shown = Image.Sprite;
        Hold(Host.Part<GameScreen>().Room > 0 ? FindWider() : null);
        if (!wasWide || held is null)
            return;
        upright = Image.Sprite;
        Widen();
    }

    private void Hold(string? address)
    {
        if (address == held)
            return;
        var assets = Host.Part<AssetLibrary>();
        assets.Release(wide);
        (held, wide) = (address, address is null ? default : assets.LoadWithoutPixelsNow<Sprite>(address));
    }

    private void Widen()
    {
        if (wide.Result is not { } picture)
            return;
        var own = SceneObject.Rect.Size;
        (Image.Sprite, shown, size) = (picture, picture, SceneObject.Rect.SizeDelta);
        SceneObject.Rect.SizeDelta = size + SizeOfWider(own, picture.Size.X / picture.Size.Y) - own;
    }

    private void Narrow()
    {
        if (upright is not null && wide.Result is { } picture && ReferenceEquals(shown, picture))
        {
            SceneObject.Rect.SizeDelta = size;
            if (ReferenceEquals(Image.Sprite, picture))
                Image.Sprite = upright;
        }
        upright = null;
    }
}
