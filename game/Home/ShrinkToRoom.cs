using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Makes a column smaller where the window is too short for it.</summary>
public sealed class ShrinkToRoom : Component
{
    /// <summary>Height that must stay free between the column and the lower edge.</summary>
    [Authored] private float below;

    /// <summary>A new cell of a list is drawn before its first update, so the size must be right at once.</summary>
    protected override void OnStarted() => Fit();

    protected override void OnLateUpdate() => Fit();

    private void Fit()
    {
        var rect = SceneObject.Rect;
        if (rect.Parent is not RectTransform parent || rect.Height <= 0)
            return;
        var room = parent.Height - MathF.Abs(rect.AnchoredPosition.Y) - below;
        var scale = Math.Clamp(room / rect.Height, 0.1f, 1);
        if (rect.LocalScale.X != scale)
            rect.LocalScale = new Vector3(scale);
    }
}
