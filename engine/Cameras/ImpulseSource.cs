using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Shakes the cameras of all <see cref="ImpulseListener"/>s on its channels for a moment.</summary>
public sealed class ImpulseSource : Component
{
    [Authored] private float impulseDuration = 0.2f;
    [Authored] private Vector2 direction = new(0, 0.3f);
    [Authored] private float frequency = 12;
    [Authored] private int channels = -1;

    public float ImpulseDuration { get => impulseDuration; set => impulseDuration = value; }

    /// <summary>The direction and the units in which a force of 1 moves a camera.</summary>
    public Vector2 Direction { get => direction; set => direction = value; }
    public int Channels { get => channels; set => channels = value; }

    public void Generate(float force)
    {
        if (impulseDuration > 0)
            Host.Part<CameraDirector>().Add(new Impulse(Host.Time.Seconds, impulseDuration, direction * force, frequency, channels));
    }
}

internal readonly record struct Impulse(double Begin, float Duration, Vector2 Way, float Frequency, int Channels)
{
    /// <summary>Returns the strength at a time: 1 at the beginning, 0 at the end.</summary>
    public float StrengthAt(double now)
    {
        var part = (float)(now - Begin) / Duration;
        return part is < 0 or >= 1 ? 0 : (1 - part) * (1 - part);
    }

    public Vector2 OffsetAt(double now) => Way * (StrengthAt(now) * MathF.Cos((float)(now - Begin) * Frequency * MathF.Tau));
}

/// <summary>Makes the virtual camera on the same object shake with impulses.</summary>
public sealed class ImpulseListener : CameraExtension
{
    [Authored] private float gain = 1;

    public float Gain { get => gain; set => gain = value; }

    public override void After(VirtualCamera camera, CameraStage stage, ref CameraState state, float seconds)
    {
        if (stage != CameraStage.Noise)
            return;
        var now = Host.Time.Seconds;
        foreach (var impulse in Host.Part<CameraDirector>().Impulses)
        {
            if ((impulse.Channels & camera.Channel) == 0)
                continue;
            state.PositionCorrection += Vector3.Transform(new(impulse.OffsetAt(now) * gain, 0), state.RawRotation);
            state.Tremble += Vector2.Abs(impulse.Way * (impulse.StrengthAt(now) * gain));
        }
    }
}
