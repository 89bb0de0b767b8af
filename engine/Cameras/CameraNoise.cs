/*
 * Adds an offset from the profile to a camera's state, and reports how far the shaking can reach.
 */
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Makes the virtual camera on the same object shake as a profile describes.</summary>
public sealed class CameraNoise : Component
{
    [Authored] private float amplitudeGain = 1;
    [Authored] private float frequencyGain = 1;
    [Authored] private NoiseProfile? profile;
    private double seconds;

    public NoiseProfile? Profile { get => profile; set => profile = value; }
    public float AmplitudeGain { get => amplitudeGain; set => amplitudeGain = value; }
    public float FrequencyGain { get => frequencyGain; set => frequencyGain = value; }

    internal void Shake(ref CameraState state)
    {
        if (profile is null || amplitudeGain == 0)
            return;
        // Summing scaled steps keeps the place in the profile continuous when the frequency gain
        // changes.
        seconds += Host.Time.Delta * frequencyGain;
        // Turns the offset into the camera's own axes; RawPosition stays untouched.
        state.PositionCorrection += Vector3.Transform(profile.At(seconds) * amplitudeGain, state.RawRotation);
        // A negative gain mirrors the offset, but the reach must still grow.
        state.Tremble += profile.Reach * MathF.Abs(amplitudeGain);
    }
}
