/*
 * Supplies the curves that shape tweens, as plain functions of time and by name. As a rule the In
 * curve holds the formula, Out is the same curve turned by half a turn, and InOut joins a
 * half-size copy of each; for elastic and bounce, Out holds the formula instead. Tween.Ease finds
 * a named curve through ParseEasingFunction. Back and elastic curves leave the range from 0 to 1
 * on their way, so whatever receives the result must cope with that.
 */
namespace Nightlore.Engine;

public static partial class Maths
{
    /// <summary>Easing curves from 0 to 1 for all movements in the game. Times outside of this range are extrapolated.</summary>
    public static class Easing
    {
        public delegate float EasingFunction(float t);

        /// <summary>
        /// The key is the method's own name, so renaming a method renames the easing for callers
        /// that pass text, and a new curve is found by name only once it is listed here. A method
        /// listed twice would make ToDictionary throw when the class is initialized.
        /// </summary>
        private static readonly Dictionary<string, EasingFunction> byName = new EasingFunction[]
        {
            Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint,
            InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic,
            InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce, EaseOutCubic, EaseOutExpo,
        }.ToDictionary(x => x.Method.Name);

        public static IReadOnlyCollection<string> Names => byName.Keys;

        public static float Linear(float t) => t;

        public static float InQuad(float t) => t * t;
        /// <summary>
        /// Runs InQuad from its end: 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
        /// </summary>
        public static float OutQuad(float t) => 1 - InQuad(1 - t);
        /// <summary>
        /// Each half is InQuad at double speed and half height: 0.25 gives 0.125, 0.75 gives 0.875,
        /// and the halves meet at 0.5.
        /// </summary>
        public static float InOutQuad(float t) => t < 0.5f ? InQuad(2 * t) * 0.5f : 1 - InQuad(2 * (1 - t)) * 0.5f;

        public static float InCubic(float t) => t * t * t;
        public static float OutCubic(float t) => 1 - InCubic(1 - t);
        public static float InOutCubic(float t) => t < 0.5f ? InCubic(2 * t) * 0.5f : 1 - InCubic(2 * (1 - t)) * 0.5f;

        public static float InQuart(float t) => t * t * t * t;
        public static float OutQuart(float t) => 1 - InQuart(1 - t);
        public static float InOutQuart(float t) => t < 0.5f ? InQuart(2 * t) * 0.5f : 1 - InQuart(2 * (1 - t)) * 0.5f;

        public static float InQuint(float t) => t * t * t * t * t;
        public static float OutQuint(float t) => 1 - InQuint(1 - t);
        public static float InOutQuint(float t) => t < 0.5f ? InQuint(2 * t) * 0.5f : 1 - InQuint(2 * (1 - t)) * 0.5f;

        public static float InSine(float t) => (float)(1 - Math.Cos(t * Math.PI / 2));
        public static float OutSine(float t) => (float)Math.Sin(t * Math.PI / 2);
        public static float InOutSine(float t) => (float)((1 - Math.Cos(t * Math.PI)) / 2);

        /// <summary>Starts at 2^-10, not at 0.</summary>
        public static float InExpo(float t) => (float)Math.Pow(2, 10 * (t - 1));
        public static float OutExpo(float t) => 1 - InExpo(1 - t);
        public static float InOutExpo(float t) => t < 0.5f ? InExpo(2 * t) * 0.5f : 1 - InExpo(2 * (1 - t)) * 0.5f;

        public static float InCirc(float t) => 1 - MathF.Sqrt(1 - t * t);
        public static float OutCirc(float t) => 1 - InCirc(1 - t);
        public static float InOutCirc(float t) => t < 0.5f ? InCirc(2 * t) * 0.5f : 1 - InCirc(2 * (1 - t)) * 0.5f;

        public static float InElastic(float t) => 1 - OutElastic(1 - t);
        /// <summary>
        /// One swing takes 0.3. The shift by a quarter of that makes the sine -1 at t = 0, so the
        /// curve starts at 0; at t = 1 it is still about 0.0005 above 1.
        /// </summary>
        public static float OutElastic(float t) => (float)(Math.Pow(2, -10 * t) * Math.Sin((t - 0.3 / 4) * (2 * Math.PI) / 0.3) + 1);
        public static float InOutElastic(float t) => t < 0.5f ? InElastic(2 * t) * 0.5f : 1 - InElastic(2 * (1 - t)) * 0.5f;

        /// <summary>
        /// The two factors differ by 1, so the curve ends at 1. Between 0 and about 0.63 it is
        /// negative, down to about -0.1.
        /// </summary>
        public static float InBack(float t) => t * t * (2.70158f * t - 1.70158f);
        public static float OutBack(float t) => 1 - InBack(1 - t);
        public static float InOutBack(float t) => t < 0.5f ? InBack(2 * t) * 0.5f : 1 - InBack(2 * (1 - t)) * 0.5f;

        public static float InBounce(float t) => 1 - OutBounce(1 - t);
        public static float InOutBounce(float t) => t < 0.5f ? InBounce(2 * t) * 0.5f : 1 - InBounce(2 * (1 - t)) * 0.5f;

        public static float OutBounce(float t)
        {
            // The square of Width, so that the first arc reaches 1 at t = 1 / Width. The later
            // arcs have their lowest points at 1 - 1/4, 1 - 1/16 and 1 - 1/64, and neighbouring
            // arcs meet at 1.
            const float Height = 7.5625f;
            const float Width = 2.75f;
            if (t < 1 / Width)
                return Height * t * t;
            if (t < 2 / Width)
                return Height * (t - 1.5f / Width) * (t - 1.5f / Width) + 0.75f;
            if (t < 2.5 / Width)
                return Height * (t - 2.25f / Width) * (t - 2.25f / Width) + 0.9375f;
            return Height * (t - 2.625f / Width) * (t - 2.625f / Width) + 0.984375f;
        }

        public static float EaseOutCubic(float t) => 1 - MathF.Pow(1 - t, 3);
        /// <summary>
        /// Follows OutExpo, but the formula would end at about 0.999, so t = 1 is answered
        /// separately with exactly 1.
        /// </summary>
        public static float EaseOutExpo(float t) => t == 1 ? 1 : 1 - MathF.Pow(2, -10 * t);

        /// <summary>One pulse: 0, then 1 in the middle, then 0. Has no name in scripts.</summary>
        public static float PunchSine01(float t) => (MathF.Sin((4 * MathF.PI * t - MathF.PI) / 2) + 1) / 2;

        /// <summary>
        /// Upper and lower case must match. Null stands for a missing or unknown name: Tween.Ease
        /// turns it into an exception, the list reader below skips it.
        /// </summary>
        public static EasingFunction? ParseEasingFunction(string? easingName) =>
            easingName is not null && byName.TryGetValue(easingName, out var easing) ? easing : null;

        /// <summary>Adds the curves of a comma-separated list; names that don't exist are skipped.</summary>
        public static void ParseEasingFunctionsFromStringList(string easingList, List<EasingFunction> easingFunctions)
        {
            // Curves are appended to what the list already holds, and a name that occurs twice is
            // added twice.
            foreach (var name in easingList.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
            {
                if (ParseEasingFunction(name) is { } easing)
                    easingFunctions.Add(easing);
            }
        }
    }
}
