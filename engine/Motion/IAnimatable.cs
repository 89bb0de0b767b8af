namespace Nightlore.Engine;

/// <summary>A component with named values of its own, such as the parameters of a figure, that clips can move.</summary>
public interface IAnimatable
{
    /// <summary>Null when it has no value of that name.</summary>
    AnimatedValue? FindAnimated(string name);
}

public sealed record AnimatedValue(Func<float> Read, Action<float> Write);
