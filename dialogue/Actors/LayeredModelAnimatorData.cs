using Nightlore.Engine;

namespace Nightlore;

public enum AnimationStateType : byte
{
    State = 0,

    /// <summary>Leads back from the pose whose name it bears.</summary>
    Return = 1,

    /// <summary>How the layer rests.</summary>
    Default = 2,
}

/// <summary>One state of one layer. Without a name it is invalid.</summary>
/// <param name="StateIndex">-1 for the default state.</param>
/// <param name="Hash">As the animator gives it.</param>
public readonly record struct AnimationLookupKey(int LayerIndex, AnimationStateType Type, string? Name, int StateIndex, int Hash)
{
    public bool IsValid => !string.IsNullOrEmpty(Name);
}

/// <summary>What an animator can play, layer by layer.</summary>
public sealed class LayeredModelAnimatorData(AnimationController controller)
{
    public AnimationsLayer[] AnimationsLayer { get; } =
        [.. controller.Layers.Select((x, i) => new AnimationsLayer(x.Name, i, [.. x.States.Select(static y => y.Name)], x.DefaultState))];

    public AnimationsLayer? FindAnimationLayerData(string layerName) =>
        Array.Find(AnimationsLayer, x => x.LayerName.Equals(layerName, StringComparison.OrdinalIgnoreCase));

    public AnimationsLayer? FindAnimationLayerData(int layerIndex) =>
        layerIndex >= 0 && layerIndex < AnimationsLayer.Length ? AnimationsLayer[layerIndex] : null;

    public AnimationLookupKey FindAnimation(string animName, int layerIndex) =>
        FindAnimationLayerData(layerIndex)?.FindAnimationContaining(animName) ?? default;

    public AnimationLookupKey CreateDefaultLookup(int layerIndex) => FindAnimationLayerData(layerIndex)?.CreateDefaultLookupKey() ?? default;
}
