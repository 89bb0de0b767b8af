using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The scenery behind the fighters.</summary>
public interface IBattleBackground
{
    /// <summary>In the world: what the camera must not look beyond.</summary>
    Rect GetBattleCameraBounds();

    /// <summary>Lies over the backdrop; switched off until an ability darkens the scene.</summary>
    Image Tint { get; }
}

/// <summary>A backdrop of one picture.</summary>
public sealed class BattleBackground : Component, IBattleBackground
{
    [Authored] private Image backgroundTint = null!;

    public Image Tint => backgroundTint;

    public Rect GetBattleCameraBounds() => BoundsOf(SceneObject.Rect);

    protected override void OnCreated() => backgroundTint.SceneObject.SetActive(false);

    public static Rect BoundsOf(RectTransform rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        return Rect.FromMinMax(new(corners[0].X, corners[0].Y), new(corners[2].X, corners[2].Y));
    }
}
