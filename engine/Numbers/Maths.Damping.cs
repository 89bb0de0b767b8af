/*
 * Moves values smoothly towards a target, one time step per call. No state is kept here: the
 * caller holds position and velocity and passes the same variables each time. The SmoothSpring
 * overloads turn a half-life into a damping rate, take the decay from FastNegExp and leave the
 * step to Approach. Spring solves the general case by itself, from a frequency as well as a
 * half-life. LinearEaseOut needs no velocity.
 */
using System.Numerics;

namespace Nightlore.Engine;

public static partial class Maths
{
    /// <summary>Dampers and springs by half-life. Positions and velocities are changed in place.</summary>
    public static class Damping
    {
        public const float HalflifeDefault = 0.5f;
        public const float FrequencyDefault = 0.5f;
        private const float LogN2 = 0.6931472f;
        private const float FourLogN2 = 2.7725887f;
        private const float TwoPi = 6.2831855f;

        /// <summary>Only keeps a half-life or stiffness of 0 from dividing by zero.</summary>
        private const float Tiny = float.Epsilon;

        /// <summary>Close to e to the power -x, for x from 0 up.</summary>
        public static float FastNegExp(float x) => 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);

        public static float Squaref(float x) => x * x;

        /// <summary>
        /// A half-life of 0.5 gives about 5.55; SmoothSpring decays at half this rate.
        /// </summary>
        public static float HalflifeToSmoothDamp(float halflife) => FourLogN2 / (halflife + Tiny);

        public static float SmoothDampToHalflife(float damp) => FourLogN2 / (damp + Tiny);

        public static float FrequencyToStiffness(float frequency) => Squaref(TwoPi * frequency);

        public static float StiffnessToFrequency(float stiffness) => MathF.Sqrt(stiffness) / TwoPi;

        /// <summary>
        /// Damping is critical when its square is 4 times the stiffness, hence the root: a
        /// frequency of 0.5 gives a half-life of about 0.44.
        /// </summary>
        public static float CriticalFrequencyToHalflife(float frequency) => SmoothDampToHalflife(MathF.Sqrt(FrequencyToStiffness(frequency) * 4));

        public static float HalflifeToCriticalFrequency(float halflife) => StiffnessToFrequency(Squaref(HalflifeToSmoothDamp(halflife)) / 4);

        public static float LinearEaseOut(float current, float target) =>
            LinearEaseOut(current, target, HalflifeDefault, Host.Current.Time.Delta);

        public static float LinearEaseOut(float current, float target, float halflife, float dt)
        {
            // When dt equals the half-life, FastNegExp gives about 0.5, so half the distance is
            // left. With a half-life of 0 and time passing, the exponent is infinite and the value
            // jumps to the target.
            var part = Math.Clamp(1 - FastNegExp(LogN2 * dt / (halflife + Tiny)), 0, 1);
            return current + (target - current) * part;
        }

        public static void SmoothSpring(ref float x, ref float v, float target, float halflife, float dt)
        {
            // From rest, one half-life leaves about 0.6 of the distance, as the value must pick up
            // speed first.
            var y = HalflifeToSmoothDamp(halflife) / 2;
            Approach(ref x, ref v, target, y, FastNegExp(y * dt), dt);
        }

        public static void SmoothSpring(ref Vector2 x, ref Vector2 v, Vector2 target, float halflife, float dt)
        {
            var y = HalflifeToSmoothDamp(halflife) / 2;
            var e = FastNegExp(y * dt);
            Approach(ref x.X, ref v.X, target.X, y, e, dt);
            Approach(ref x.Y, ref v.Y, target.Y, y, e, dt);
        }

        public static void SmoothSpring(ref Vector3 x, ref Vector3 v, Vector3 target, float halflife, float dt)
        {
            var y = HalflifeToSmoothDamp(halflife) / 2;
            var e = FastNegExp(y * dt);
            Approach(ref x.X, ref v.X, target.X, y, e, dt);
            Approach(ref x.Y, ref v.Y, target.Y, y, e, dt);
            Approach(ref x.Z, ref v.Z, target.Z, y, e, dt);
        }

        /// <summary>Moves towards a target that is moving itself.</summary>
        public static void SmoothSpring(ref float x, ref float v, float x_target, float v_target, float halflife, float dt)
        {
            var d = HalflifeToSmoothDamp(halflife);
            var y = d / 2;
            // Aims ahead of the target by 4 * v_target / d, which is about 0.72 seconds of its
            // movement at a half-life of 0.5.
            Approach(ref x, ref v, x_target + d * v_target / (d * d / 4), y, FastNegExp(y * dt), dt);
        }

        public static void DoubleDamperSpring(ref float x, ref float v, ref float initial, ref float initialVelocity, float target, float halflife, float dt)
        {
            // This spring must move first, because the second one follows its new position. Each
            // gets half of the half-life, and the caller keeps all four values between calls.
            SmoothSpring(ref initial, ref initialVelocity, target, halflife / 2, dt);
            SmoothSpring(ref x, ref v, initial, halflife / 2, dt);
        }

        /// <summary>The exact step of a damped spring.</summary>
        public static void Spring(ref float x, ref float v, float target, float velocityTarget, float frequency, float halflife, float dt)
        {
            var s = FrequencyToStiffness(frequency);
            var d = HalflifeToSmoothDamp(halflife);
            var c = target + d * velocityTarget / (s + Tiny);
            var y = d / 2;
            // The sign picks the case: 0 is critical damping, above 0 the value swings around c,
            // below 0 it creeps there. With frequency and half-life both 0.5, s is about 9.87 and
            // d * d / 4 about 7.69, so it swings.
            var w2 = s - d * d / 4;

            if (MathF.Abs(w2) < Tiny)
            {
                var j0 = x - c;
                var j1 = v + j0 * y;
                var e = FastNegExp(y * dt);
                x = j0 * e + dt * j1 * e + c;
                v = -y * j0 * e - y * dt * j1 * e + j1 * e;
            }
            else if (w2 > 0)
            {
                var w = MathF.Sqrt(w2);
                var j = MathF.Sqrt(Squaref(v + y * (x - c)) / (w * w + Tiny) + Squaref(x - c));
                // The arctangent covers only half a turn, so the next line gives j its sign by the
                // side of c that x is on.
                var p = MathF.Atan((v + (x - c) * y) / (-(x - c) * w + Tiny));
                j = x - c > 0 ? j : -j;
                var e = FastNegExp(y * dt);
                x = j * e * MathF.Cos(w * dt + p) + c;
                v = -y * j * e * MathF.Cos(w * dt + p) - w * j * e * MathF.Sin(w * dt + p);
            }
            else if (w2 < 0)
            {
                var r = MathF.Sqrt(d * d - 4 * s);
                // y0 is the fast decay and y1 the slow one; j0 and j1 split the distance from c
                // between them so that position and velocity match at dt = 0.
                var (y0, y1) = ((d + r) / 2, (d - r) / 2);
                var j1 = (c * y0 - x * y0 - v) / (y1 - y0);
                var j0 = x - j1 - c;
                var (e0, e1) = (FastNegExp(y0 * dt), FastNegExp(y1 * dt));
                x = j0 * e0 + j1 * e1 + c;
                v = -y0 * j0 * e0 - y1 * j1 * e1;
            }
        }

        /// <summary>
        /// The critically damped step for one number. e must be FastNegExp(y * dt) for the same y
        /// and dt; the vector overloads work it out once for all axes. With dt = 0, e is 1 and
        /// nothing moves.
        /// </summary>
        private static void Approach(ref float x, ref float v, float target, float y, float e, float dt)
        {
            var j0 = x - target;
            var j1 = v + j0 * y;
            x = e * (j0 + j1 * dt) + target;
            v = e * (v - j1 * y * dt);
        }
    }
}
