/*
 * Converts between turns in degrees and quaternions; angles that come back may differ from those
 * put in, yet give the same rotation.
 */
using System.Numerics;

namespace Nightlore.Engine;

/// <summary>Turns about x, y and z in degrees: z first, then x, then y.</summary>
public static class Angles
{
    public static Quaternion ToRotation(Vector3 degrees)
    {
        var radians = degrees * (MathF.PI / 180);
        return Quaternion.CreateFromYawPitchRoll(radians.Y, radians.X, radians.Z);
    }

    /// <summary>Returns angles from 0 to 360.</summary>
    public static Vector3 FromRotation(Quaternion q)
    {
        if (q.IsIdentity)
            return Vector3.Zero;

        var sinX = Math.Clamp(2 * (q.W * q.X - q.Y * q.Z), -1, 1);
        // With x at 90 or 270, y and z turn about the same axis, so y becomes 0 and z takes it
        // all: (90, 30, 50) comes back as (90, 0, 20).
        if (MathF.Abs(sinX) > 0.99999f)
            return WrapAll(new(MathF.CopySign(MathF.PI / 2, sinX), 0, 2 * MathF.Atan2(q.Z, q.W)));

        return WrapAll(new(
            MathF.Asin(sinX),
            MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y)),
            MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z))));
    }

    private static Vector3 WrapAll(Vector3 radians) => new(Wrap(radians.X), Wrap(radians.Y), Wrap(radians.Z));

    private static float Wrap(float radians)
    {
        // The remainder keeps the sign, so -90 stays negative and needs 360 added to give 270.
        var degrees = radians * (180 / MathF.PI) % 360;
        return degrees < 0 ? degrees + 360 : degrees;
    }
}
