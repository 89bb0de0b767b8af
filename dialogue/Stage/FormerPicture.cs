using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The stage as it was a moment ago. It lies over the present picture, and passes into it.</summary>
public sealed class FormerPicture : Component
{
    private RenderTexture? texture;
    private RawImage shown = null!;
    private float seconds;
    private float passed;

    /// <param name="screen">Shows the stage.</param>
    /// <param name="light">The material in which it does so, if there is one.</param>
    /// <returns>None while the stage has no picture yet.</returns>
    public static FormerPicture? Keep(RuntimeRenderTextureRawImageController screen, Material? light, float seconds)
    {
        if (screen.RenderTexture is not { IsValid: true } now)
            return null;
        var item = new SceneObject(nameof(FormerPicture), screen.Transform) { Layer = screen.SceneObject.Layer };
        item.AddComponent<RectTransform>().Stretch();
        // What else lies over the stage stays above.
        item.Transform.SetAsFirstSibling();
        var former = item.AddComponent<FormerPicture>();
        former.seconds = seconds;
        former.texture = new(now.Width, now.Height);
        former.texture.Begin().DrawTexture(now, now.Bounds);
        former.texture.End();
        former.shown = item.AddComponent<RawImage>();
        (former.shown.Texture, former.shown.UvRect, former.shown.Material, former.shown.RaycastTarget) = (former.texture, screen.Graphic.UvRect, light, false);
        return former;
    }

    protected override void OnUpdate()
    {
        passed = Math.Min(passed + Host.Time.Delta / seconds, 1);
        shown.Color = Color.White.WithAlpha(1 - passed * passed);
        if (passed >= 1)
            SceneObject.Destroy();
    }

    protected override void OnDestroyed() => texture?.Dispose();
}
