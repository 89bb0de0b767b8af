using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A backdrop in layers, which follow the camera at different rates.</summary>
public sealed class ParallaxBackground : Component, IBattleBackground
{
    [Authored] private Image backgroundTint = null!;
    private List<ParallaxBackgroundComponent>? layers;

    public Image Tint => backgroundTint;

    /// <summary>To be called once, while the camera is in the place for which the layers were arranged.</summary>
    public void Initialize(Camera camera)
    {
        if (layers is not null)
            return;
        layers = GetComponentsInChildren<ParallaxBackgroundComponent>();
        foreach (var layer in layers)
            layer.Initialize(camera);
    }

    public void UpdateParallaxPosition()
    {
        foreach (var layer in layers ?? [])
            layer.UpdateParallaxPosition();
    }

    /// <summary>As wide as all layers reach, and as high as any.</summary>
    public Rect GetBattleCameraBounds()
    {
        if (layers is not { Count: > 0 })
            return default;
        var (min, max) = (new Vector2(float.MinValue, float.MaxValue), new Vector2(float.MaxValue, float.MinValue));
        foreach (var layer in layers)
        {
            var own = BattleBackground.BoundsOf(layer.SceneObject.Rect);
            min = new(Math.Max(min.X, own.X), Math.Min(min.Y, own.Y));
            max = new(Math.Min(max.X, own.XMax), Math.Max(max.Y, own.YMax));
        }
        return Rect.FromMinMax(min, max);
    }

    protected override void OnCreated() => backgroundTint.SceneObject.SetActive(false);
}

/// <summary>One layer of a backdrop.</summary>
public sealed class ParallaxBackgroundComponent : Component
{
    /// <summary>The part of the camera's way that the layer goes: 0 for what is near, almost 1 for the sky.</summary>
    [Authored] private float parallaxValue;
    private Camera? camera;
    private Vector3 startPos;
    private Vector2 cameraStart;

    public void Initialize(Camera toFollow)
    {
        (camera, startPos) = (toFollow, Transform.Position);
        cameraStart = new(toFollow.Transform.Position.X, toFollow.Transform.Position.Y);
    }

    public void UpdateParallaxPosition()
    {
        if (camera == null)
            return;
        var at = camera.Transform.Position;
        Transform.Position = startPos + new Vector3((at.X - cameraStart.X) * parallaxValue, (at.Y - cameraStart.Y) * parallaxValue, 0);
    }
}
