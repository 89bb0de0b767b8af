using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Makes its object smaller where the window is narrower than that.</summary>
public sealed class ShrinksToWindow : FitsWindow
{
    protected override void Fit()
    {
        var rect = SceneObject.Rect;
        rect.LocalScale = new Vector3(MathF.Min(1, (GameScreen.Width + 2 * Host.Part<GameScreen>().Filled) / rect.Width));
    }
}
