using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A curtain of rain as large as the place behind it.</summary>
[Requires(typeof(SpriteRenderer))]
public sealed class RainfallSceneBackdrop : Component
{
    [Authored] private float speed = 1;

    /// <summary>Which part of all the drops there could be falls.</summary>
    [Authored] private float density = 0.3f;

    public float Speed { get => speed; set => speed = value; }
    public SpriteRenderer SpriteRenderer => GetComponent<SpriteRenderer>()!;
    public Material? SharedMaterial => SpriteRenderer.SharedMaterial;
    public Vector2 Size { get => SpriteRenderer.Size; set => SpriteRenderer.Size = value; }

    public void UpdateMaterial()
    {
        SpriteRenderer.Properties.SetFloat("_Speed", speed);
        SpriteRenderer.Properties.SetFloat("_Density", density);
    }

    /// <summary>The effect draws all of it, but on something.</summary>
    protected override void OnCreated() => SpriteRenderer.Sprite ??= new(Texture.FromPixels(1, 1, [255, 255, 255, 255]));

    protected override void OnEnabled() => UpdateMaterial();
}
