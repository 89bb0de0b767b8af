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

/// <summary>How one shot goes over into another, in seconds.</summary>
public record struct CameraBlend(BlendStyle Style, float Time)
{
    /// <summary>For the style Custom; without one it is linear.</summary>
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

/// <summary>Blends that a brain prefers to its own.</summary>
public sealed class CustomBlends
{
    /// <summary>Stands for every camera.</summary>
    public const string AnyCamera = "**ANY**";

    public string Name { get; set; } = "";
    public List<CustomBlend> Blends { get; set; } = [];

    /// <summary>Names go before wildcards, and the camera to come before the one that goes.</summary>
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
