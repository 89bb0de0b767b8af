namespace Nightlore.Engine;

/// <summary>What one layer of an animator plays.</summary>
/// <param name="FullPathHash"><see cref="Animator.HashOf"/> of the layer's and the state's name, with a dot between.</param>
/// <param name="NormalizedTime">Finished loops, plus the part of the present one.</param>
/// <param name="Length">Of one loop, in seconds.</param>
public readonly record struct AnimatorStateInfo(string Name, int FullPathHash, float NormalizedTime, float Length)
{
    public bool IsName(string name) => Name == name || FullPathHash == Animator.HashOf(name);
}
