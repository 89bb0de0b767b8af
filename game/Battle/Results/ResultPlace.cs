using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The place behind a result is that of the fight: as near as it was there, and still while the screen in front of it grows as it opens.</summary>
public sealed class ResultPlace : Component
{
    /// <summary>The backdrops of fights show their places larger than they are drawn.</summary>
    private const float Nearness = 1.25f;

    [Authored] private Image picture = null!;

    protected override void OnLateUpdate()
    {
        var around = Transform.Parent!.LocalScale;
        Transform.LocalScale = new(around.X > 0 ? 1 / around.X : 1, around.Y > 0 ? 1 / around.Y : 1, 1);
        if (picture.Sprite is not { Size: { Y: > 0 } size })
            return;
        // It covers the window in any case, which enlarges it in a wide one.
        var (window, height) = (SceneObject.Rect.Rect.Size, GameScreen.MaxHeight);
        var covers = Math.Max(window.X * size.Y / (size.X * height), window.Y / height);
        picture.Transform.LocalScale = new(new Vector2(Math.Max(1, Nearness * window.Y / height / covers)), 1);
    }
}
