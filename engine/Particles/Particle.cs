using System.Numerics;

namespace Nightlore.Engine;

internal struct Particle
{
    public Vector2 Position;
    public Vector2 Speed;
    public float Size;
    public float Angle;
    public float Spin;
    public float Age;
    public float Life;
}

/// <summary>A range from which every particle takes a value of its own.</summary>
public readonly record struct Spread(float From, float To)
{
    /// <summary>Reads one number for all, or the least and the greatest.</summary>
    public static Spread Parse(string text)
    {
        var n = Array.ConvertAll(text.Split(' ', StringSplitOptions.RemoveEmptyEntries),
            x => float.Parse(x, System.Globalization.CultureInfo.InvariantCulture));
        return n.Length switch
        {
            1 => new(n[0], n[0]),
            2 => new(n[0], n[1]),
            _ => throw new FormatException($"'{text}' needs one or two numbers"),
        };
    }

    internal float Pick(Random random) => From + (To - From) * random.NextSingle();
}

public enum ParticleStopAction
{
    None,
    Deactivate,
    Destroy,
}
