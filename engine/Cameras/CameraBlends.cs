namespace Nightlore.Engine;

public enum BlendStyle
{
    Cut,
    EaseInOut,
    EaseIn,
    EaseOut,
    HardIn,
    HardOut,
    Linear,
    Custom,
}

/// <summary>The transition from one virtual camera to another: its style, and its time in seconds.</summary>
public record struct CameraBlend(BlendStyle Style, float Time)
{
    /// <summary>The curve for the style Custom. Without a curve, that style is linear.</summary>
    public AnimationCurve? Curve { get; init; }

    internal readonly float At(float elapsed)
    {
        if (Style == BlendStyle.Cut || Time <= 0 || elapsed >= Time)
            return 1;
        var t = elapsed / Time;
        return Style switch
        {
            BlendStyle.EaseInOut => t * t * (3 - 2 * t),
            BlendStyle.EaseIn => Maths.Easing.OutQuad(t),
            BlendStyle.EaseOut => Maths.Easing.InQuad(t),
            BlendStyle.HardIn => Maths.Easing.InCubic(t),
            BlendStyle.HardOut => Maths.Easing.OutCubic(t),
            BlendStyle.Custom when Curve is { } curve => curve.Evaluate(t),
            _ => t,
        };
    }
}

/// <summary>The blend between two cameras, by the names of their objects.</summary>
public record struct CustomBlend(string From, string To, CameraBlend Blend);

/// <summary>Blends between certain cameras, which a <see cref="CameraBrain"/> uses instead of its default blend.</summary>
public sealed class CustomBlends
{
    /// <summary>Matches every camera.</summary>
    public const string AnyCamera = "**ANY**";

    public string Name { get; set; } = "";
    public List<CustomBlend> Blends { get; set; } = [];

    /// <summary>
    /// Returns the blend that fits best. Names take precedence over the wildcard, and the name of the new camera over that of the former one.
    /// </summary>
    public CameraBlend? Find(string from, string to) =>
        FindExactly(from, to) ?? FindExactly(AnyCamera, to) ?? FindExactly(from, AnyCamera) ?? FindExactly(AnyCamera, AnyCamera);

    private CameraBlend? FindExactly(string from, string to)
    {
        foreach (var blend in Blends)
        {
            if (blend.From == from && blend.To == to)
                return blend.Blend;
        }
        return null;
    }
}
