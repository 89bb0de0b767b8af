using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Rocks a thing when something moves in it, and shows sparks when it has grown or hatched.</summary>
public sealed class RockingStand : Component
{
    private const float Swing = 3 * MathF.PI / 180;
    private const float Seconds = 0.9f;

    [Authored] private PropertyBindingReference<bool> m_GrowsBinding = new();
    [Authored] private PropertyBindingReference<bool> m_StirsBinding = new();
    [Authored] private UIParticleOneShot? sparks;

    /// <summary>The sound of a growing egg, which plays when it is activated.</summary>
    [Authored] private SceneObject? chime;

    protected override void OnCreated()
    {
        m_GrowsBinding.Bind(this, OnGrows);
        m_StirsBinding.Bind(this, OnStirs);
    }

    protected override void OnDestroyed()
    {
        m_GrowsBinding.Unbind(OnGrows);
        m_StirsBinding.Unbind(OnStirs);
    }

    private void OnStirs(bool stirs)
    {
        if (stirs)
            Animations.AnimateAsync(Rock, 0, 1, Seconds, token: DestroyToken).Forget();
    }

    private void OnGrows(bool grows)
    {
        if (chime != null)
            chime.SetActive(grows);
        if (!grows)
            return;
        if (sparks != null)
            sparks.PlayOneShot();
        Animations.AnimateAsync(Rock, 0, 1, Seconds, token: DestroyToken).Forget();
    }

    /// <summary>The tilt at this moment: three times to and fro, less each time.</summary>
    private void Rock(float t) =>
        Transform.LocalRotation = Quaternion.CreateFromAxisAngle(Vector3.UnitZ, Swing * (1 - t) * MathF.Sin(t * 3 * MathF.Tau));
}
