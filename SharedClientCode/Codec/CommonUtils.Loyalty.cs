namespace Duskmere;

public static partial class CommonUtils
{
    private static readonly int[] vipThresholds = [60, 500, 1500, 4000, 8000, 15000, 35000, 80000, 150000, 250000, 400000, 600000];

    public static int VIPLevel(int points) => vipThresholds.Count(threshold => points >= threshold);

    /// <summary>The points that reach a level; 0 for a level that does not exist.</summary>
    public static int VIPPoints(int level) => level >= 1 && level <= vipThresholds.Length ? vipThresholds[level - 1] : 0;

    public static (int Whole, float Fraction) GetIntAndRemainder(float f)
    {
        var whole = (int)f;
        return (whole, f - whole);
    }
}
