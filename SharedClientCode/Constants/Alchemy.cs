namespace Duskmere;

/// <summary>One step of turning free stones into gold; each conversion of a day uses the next step.</summary>
public record Alchemy
{
    public int VIPLevel { get; set; }
    public int StonesRequired { get; set; }
    public float GoldMultiplier { get; set; }
    public int Gold { get; set; }

    /// <summary>The highest rank that still raises the gold.</summary>
    public int MinLevelToUseForGoldFormula { get; set; }

    /// <summary>The first steps, as far as the player's loyalty opens them.</summary>
    public static IEnumerable<Alchemy> Available(IEnumerable<Alchemy> steps, int vipLevel) => steps.TakeWhile(step => step.VIPLevel <= vipLevel);

    public long GoldAtRank(int rank) =>
        (long)(GoldMultiplier * Math.Min(rank, MinLevelToUseForGoldFormula) * Gold);
}
