using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Moves something to and fro without end, such as mist and boats.</summary>
public sealed class Drift : Component
{
    [Authored] private Vector2 way;
    [Authored] private float seconds = 10;

    /// <summary>How far it tilts to each side, in degrees.</summary>
    [Authored] private float tilt;

    private Vector3 start;

    protected override void OnCreated() => start = Transform.LocalPosition;

    protected override void OnUpdate()
    {
        var (sin, cos) = MathF.SinCos((float)(Host.Time.Seconds % seconds / seconds) * MathF.Tau);
        Transform.LocalPosition = start + new Vector3(way * sin, 0);
        if (tilt != 0)
            Transform.LocalEulerAngles = new(0, 0, tilt * cos);
    }
}
