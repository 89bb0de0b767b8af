namespace Nightlore.Engine;

/// <summary>Small numeric helpers. The curves, dampers and volumes are in their own files.</summary>
public static partial class Maths
{
    public static int SignZero(float value, float epsilon = 1e-5f) => value > epsilon ? 1 : value < -epsilon ? -1 : 0;

    /// <summary>Wraps a number around so that it is within a range; an empty range leaves it unchanged.</summary>
    public static int Wrap(int x, int start, int endExclusive)
    {
        var count = endExclusive - start;
        if (count == 0)
            return x;
        var rest = (x - start) % count;
        return (rest < 0 ? rest + count : rest) + start;
    }

    public static float Remap(float value, float from1, float to1, float from2, float to2) =>
        (value - from1) / (to1 - from1) * (to2 - from2) + from2;

    public static float InverseLerpUnclamped(float a, float b, float value) => a == b ? 0 : (value - a) / (b - a);

    public static double Lerp(double a, double b, double t) => a + (b - a) * (t < 0 ? 0 : t > 1 ? 1 : t);

    public static float FloorDecimalPlace(float value, int decimalPlace)
    {
        var power = MathF.Pow(10, decimalPlace);
        return MathF.Floor(value * power) / power;
    }

    /// <summary>Returns a share of 1 as a percentage. Rounds tiny errors away, so that 0.09999999 gives 10, which can then be shown or rounded down.</summary>
    public static float Percent(float share) => MathF.Round(share * 100, 4);

    /// <summary>The interpolation step that leaves the fraction <paramref name="value"/> of a distance after one second.</summary>
    public static float NextLerpValueForDeltaTime(float value, float deltaTime) => 1 - MathF.Pow(value, deltaTime);

    public static class Audio
    {
        public static float LinearToDecibel(float linear) => linear == 0 ? -80 : 20 * MathF.Log10(linear);

        public static float DecibelToLinear(float dB) => MathF.Pow(10, dB / 20);
    }
}
