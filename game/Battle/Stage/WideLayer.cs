using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where a fight takes a whole wide window, its place goes on to both sides: a wider picture stands in place of the upright one.</summary>
[Requires(typeof(Image))]
public sealed class WideLayer : Component
{
    /// <summary>Of the wider picture, which is loaded only where it is seen. Without one, the layer has its edges in view there, and is left out.</summary>
    [Authored] private string address = "";

    private AssetHandle<Sprite> wide;
    private Sprite? upright;
    private Vector2 size;

    protected override void OnEnabled()
    {
        Host.Part<GameScreen>().Resized += Fit;
        Fit();
    }

    protected override void OnDisabled()
    {
        Host.Part<GameScreen>().Resized -= Fit;
        ShowUpright();
    }

    private void Fit()
    {
        var isWide = Host.Part<GameScreen>().Filled > 0;
        if (address.Length == 0)
            GetComponent<Image>()!.Enabled = !isWide;
        else if (!isWide)
            ShowUpright();
        else if (upright is null)
        {
            (upright, size) = (GetComponent<Image>()!.Sprite, SceneObject.Rect.SizeDelta);
            wide = Host.Part<AssetLibrary>().Load<Sprite>(address);
            wide.WhenDone(_ => ShowWide());
        }
    }

    /// <summary>As high as before.</summary>
    private void ShowWide()
    {
        if (IsDestroyed || upright is null || wide.Result is not { } picture)
            return;
        GetComponent<Image>()!.Sprite = picture;
        SceneObject.Rect.SizeDelta = size with { X = size.X + SceneObject.Rect.Rect.Height * picture.Size.X / picture.Size.Y - SceneObject.Rect.Rect.Width };
    }

    private void ShowUpright()
    {
        if (upright is null)
            return;
        (GetComponent<Image>()!.Sprite, SceneObject.Rect.SizeDelta) = (upright, size);
        upright = null;
        Host.Part<AssetLibrary>().Release(wide);
        wide = default;
    }
}
