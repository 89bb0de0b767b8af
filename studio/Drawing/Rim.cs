namespace Nightlore.Studio;

/// <summary>
/// Light on the edge of a shape: the lamp's on the left side, the moon's on the right. Each fades to nothing before the middle.
/// </summary>
/// <param name="Span">The positions at which the lamp's light begins and ends, and at which the moon's light ends and begins.</param>
/// <param name="Slanted">Whether the light also fades downwards. Used for wide hair, whose lower edges would otherwise look outlined.</param>
public readonly record struct Rim(bool Lamp, bool Moon, double Width, RimSpan Span, double Strength = .9, bool Slanted = false)
{
    public static Rim Both(double width, RimSpan span, double strength = .9) => new(true, true, width, span, strength);

    /// <summary>Light only on the edge at the outer side of the body.</summary>
    public static Rim Side(int side, double width, RimSpan span, double strength = .9) => new(side < 0, side > 0, width, span, strength);

    public static Rim LampOnly(double width, RimSpan span, double strength = .9) => new(true, false, width, span, strength);
}

public readonly record struct RimSpan(double LampFrom, double LampTo, double MoonTo, double MoonFrom);
