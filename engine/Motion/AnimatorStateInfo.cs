namespace Nightlore.Engine;

/// <param name="FullPathHash"><see cref="Animator.HashOf"/> of "Layer.State".</param>
/// <param name="NormalizedTime">0 at the start, 1 at the end of one run, and further on.</param>
/// <param name="Length">Seconds of one run.</param>
public readonly record struct AnimatorStateInfo(string Name, int FullPathHash, float NormalizedTime, float Length)
{
    public bool IsName(string name) => Name == name || FullPathHash == Animator.HashOf(name);
}
