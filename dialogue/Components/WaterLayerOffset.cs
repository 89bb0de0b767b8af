using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets a layer of water run ahead of the others that share its material.</summary>
public sealed class WaterLayerOffset : Component
{
    [Authored] private float timeOffset = 4;
    private SpriteRenderer? water;

    public void Apply() => water?.Properties.SetFloat("_TimeOffset", timeOffset);

    protected override void OnCreated() => water = GetComponent<SpriteRenderer>();

    protected override void OnEnabled() => Apply();
}
