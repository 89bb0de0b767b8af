using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A curtain of rain as large as the place behind it. Drops are drawn one by one: most of a curtain is air, and costs nothing.</summary>
public sealed class RainfallSceneBackdrop : Component
{
    [Authored] private float speed = 1;
    private Vector2 size = DialogueScene.DefaultSize;

    public float Speed
    {
        get => speed;
        set
        {
            speed = value;
            Apply();
        }
    }

    public Vector2 Size
    {
        get => size;
        set
        {
            if (size == value || value.LengthSquared() < 0.001f)
                return;
            size = value;
            Apply();
        }
    }

    protected override void OnEnabled() => Apply();

    private void Apply()
    {
        Transform.LocalScale = new(size / DialogueScene.DefaultSize, 1);
        foreach (var drops in GetComponentsInChildren<ParticleSystem>())
            drops.SimulationSpeed = speed;
    }
}
