namespace Nightlore.Engine;

/// <summary>How one property moves: of a component on the object at the path, or on the animator's own object.</summary>
/// <param name="Property">Component and member, such as `CanvasGroup.Alpha` or `Transform.LocalPosition.X`; `Active` switches the object.</param>
public sealed record AnimationTrack(string Path, string Property, AnimationCurve Curve);

/// <summary>Calls a wired method of a component on the animator's object.</summary>
public sealed record AnimationCall(float Time, string Method, string? Argument = null);

public sealed class AnimationClip(string name, AnimationTrack[] tracks, AnimationCall[] calls, float? length = null, bool isLooping = false)
{
    public string Name { get; } = name;
    public AnimationTrack[] Tracks { get; } = tracks;
    public AnimationCall[] Calls { get; } = calls;

    /// <summary>Seconds; without a length of its own, up to the last key or call.</summary>
    public float Length { get; } = length ?? tracks.Select(x => x.Curve.Length).Concat(calls.Select(x => x.Time)).Append(0).Max();

    public bool IsLooping { get; } = isLooping;
}
