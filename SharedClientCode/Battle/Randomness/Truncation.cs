namespace Brindle.Battle;

/// <summary>
/// Cuts a number off toward zero. What doesn't fit becomes the smallest integer, on every machine;
/// a plain cast would give the nearest one.
/// </summary>
public static class Truncation
{
    public static int ToInt32(double value) => value is > -2147483649.0 and < 2147483648.0 ? (int)value : int.MinValue;

    public static long ToInt64(double value)
    {
        return value is >= -9223372036854775808.0 and < 9223372036854775808.0 ? (long)value : long.MinValue;
    }
}
