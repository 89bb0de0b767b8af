/*
 * Turns loose names, state indexes and the animator's present state into lookup keys for one
 * layer. Each lookup ends in CreateDefaultLookupKey or KeyAt, and an unknown name, index or hash
 * gives an empty key instead of an exception. The hashes are computed once and run parallel to the
 * states, so the array passed in must keep its order.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The states of one layer of an animator, found by the loose names of scripts: smile, Smile and m_smile are the same.</summary>
public sealed class AnimationsLayer(string layerName, int layerIndex, string[] states, string defaultState)
{
    public const string DefaultAliasName = "default";
    public const string ReturnAlias = "return";
    private const string ReturnEnding = "_return";

    /// <summary>
    /// Hashed with the layer's name in front, as in "Face.m_smile", to be comparable with the
    /// animator's FullPathHash.
    /// </summary>
    private readonly int defaultHash = Animator.HashOf($"{layerName}.{defaultState}");
    private readonly int[] stateHashes = [.. states.Select(x => Animator.HashOf($"{layerName}.{x}"))];

    public string LayerName => layerName;
    public int LayerIndex => layerIndex;
    public IReadOnlyList<string> States => states;
    public string DefaultState => defaultState;

    /// <summary>-1 when there is none.</summary>
    public int FindIndexContaining(string animationName) =>
        Array.FindIndex(states, x => Reduce(x).Equals(Reduce(animationName), StringComparison.OrdinalIgnoreCase));

    public AnimationLookupKey FindAnimationContaining(string animationName)
    {
        // The name may be a part of "default", but the default state must contain it too. With a
        // default state "idle", "default" is therefore searched like any other name.
        var isDefault = DefaultAliasName.Contains(animationName, StringComparison.OrdinalIgnoreCase)
            && defaultState.Contains(animationName, StringComparison.OrdinalIgnoreCase);
        return isDefault ? CreateDefaultLookupKey() : KeyAt(FindIndexContaining(animationName));
    }

    public AnimationLookupKey CreateReturnLookup(string regularAnimation)
    {
        var at = FindIndexContaining(regularAnimation);
        // For "smile" this looks up "smile_return", which also finds "m_smile_return". A name that
        // is a return already stands for itself; without a return state the key is empty.
        if (at >= 0 && !IsReturn(states[at]))
            at = FindIndexContaining(regularAnimation + ReturnEnding);
        return KeyAt(at);
    }

    /// <summary>
    /// The default state is compared first, since it may also be among the states and would then
    /// come out as an ordinary one.
    /// </summary>
    public AnimationLookupKey CreateLookupKeyOfCurrentState(AnimatorStateInfo info) =>
        info.FullPathHash == defaultHash ? CreateDefaultLookupKey() : KeyAt(Array.IndexOf(stateHashes, info.FullPathHash));

    public AnimationLookupKey CreateDefaultLookupKey() => new(layerIndex, AnimationStateType.Default, defaultState, -1, defaultHash);

    /// <summary>Without a search, for what this layer itself has named before.</summary>
    public AnimationLookupKey FastLookup(AnimationStateType type, int stateIndex) =>
        type == AnimationStateType.Default ? CreateDefaultLookupKey() : KeyAt(stateIndex);

    private AnimationLookupKey KeyAt(int at) => at < 0 || at >= states.Length
        ? default : new(layerIndex, IsReturn(states[at]) ? AnimationStateType.Return : AnimationStateType.State, states[at], at, stateHashes[at]);

    private static bool IsReturn(string state) => state.Contains(ReturnEnding, StringComparison.OrdinalIgnoreCase);

    /// <summary>
    /// Only lower-case prefixes are cut. "m_smile" and "e_smile" both become "smile", so the one
    /// that comes first among the states wins.
    /// </summary>
    private static ReadOnlySpan<char> Reduce(string name) =>
        name.StartsWith("m_", StringComparison.Ordinal) || name.StartsWith("e_", StringComparison.Ordinal) ? name.AsSpan(2) : name;
}
