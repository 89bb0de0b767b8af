namespace Nightlore.Engine;

public enum AnimationParameterKind
{
    Bool,

    /// <summary>True until a move uses it.</summary>
    Trigger,
}

public sealed record AnimationParameter(string Name, AnimationParameterKind Kind, bool IsOn = false);

/// <summary>One clip under its own name, and what happens while it runs.</summary>
public sealed record AnimationState(AnimationClip Clip, StateBehaviour[] Behaviours)
{
    public string Name => Clip.Name;
}

/// <summary>What a parameter must be.</summary>
public readonly record struct AnimationCondition(string Parameter, bool IsOn);

/// <summary>A transition from one state, or from all of them, to another.</summary>
/// <param name="Exit">The normalized time that the state must have reached.</param>
public sealed record AnimationTransition(string? From, string To, AnimationCondition[] When, float? Exit, float Seconds);

public sealed record AnimationLayer(string Name, float Weight, IReadOnlyList<AnimationState> States, string DefaultState, AnimationTransition[] Transitions);

/// <summary>What an animator can do: parameters, and layers of states of which the upper ones cover the lower.</summary>
public sealed record AnimationController(string Name, IReadOnlyList<AnimationParameter> Parameters, IReadOnlyList<AnimationLayer> Layers)
{
    public IEnumerable<AnimationClip> Clips => Layers.SelectMany(x => x.States).Select(x => x.Clip);

    /// <summary>Finds a controller by the name that templates give it.</summary>
    public static AnimationController Parse(string name) => Host.Current.Part<AnimationLibrary>().Get(name);
}
