/*
 * Checks with random turns in steps of 15 degrees, from -360 to 360 on each axis, that converting
 * a rotation to angles and back keeps the rotation.
 */
using System.Numerics;
using CsCheck;
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests.Numbers;

public sealed class AnglesTests
{
    [Fact]
    public void Angles_of_a_turn_lead_back_to_the_same_turn() =>
        Gen.Select(Gen.Int[-24, 24], Gen.Int[-24, 24], Gen.Int[-24, 24]).Sample((x, y, z) =>
        {
            var turn = Angles.ToRotation(new(x * 15, y * 15, z * 15));
            var angles = Angles.FromRotation(turn);
            // The rotations are compared, not the angles, since different angles can describe one
            // turn. A quaternion and its negative are the same rotation too, hence the absolute
            // value.
            Assert.Equal(1, MathF.Abs(Quaternion.Dot(turn, Angles.ToRotation(angles))), 1e-4f);
            Assert.All([angles.X, angles.Y, angles.Z], a => Assert.InRange(a, 0, 360));
        });
}
