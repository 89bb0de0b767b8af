using System.Numerics;

namespace Nightlore.Engine;

public enum GateFit
{
    None,
    Vertical,
    Horizontal,
    Fill,
    Overscan,
}

/// <summary>A lens as photographers describe it. Sensor and focal length make the view; the rest is for effects that imitate a real camera.</summary>
public sealed record PhysicalLens
{
    public static readonly PhysicalLens Usual = new();

    /// <summary>Millimetres.</summary>
    public Vector2 SensorSize { get; init; } = new(36, 24);
    public GateFit GateFit { get; init; } = GateFit.Horizontal;

    /// <summary>Millimetres.</summary>
    public float FocalLength { get; init; } = 50;
    public Vector2 Shift { get; init; }
    public float FocusDistance { get; init; } = 10;
    public int Iso { get; init; } = 200;

    /// <summary>Seconds.</summary>
    public float ShutterSpeed { get; init; } = 1 / 200f;
    public float Aperture { get; init; } = 16;
    public int BladeCount { get; init; } = 5;
    public Vector2 Curvature { get; init; } = new(2, 11);
    public float BarrelClipping { get; init; } = 0.25f;
    public float Anamorphism { get; init; }

    /// <summary>Vertical, in degrees.</summary>
    public float FieldOfView => 2 * MathF.Atan(SensorSize.Y / (2 * FocalLength)) * 180 / MathF.PI;
}
