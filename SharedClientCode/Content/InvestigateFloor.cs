namespace Duskmere;

/// <summary>What an investigation of one floor can yield.</summary>
public sealed class InvestigateFloor
{
    public int RankXp { get; set; }
    public long Gold { get; set; }
    public int Dust { get; set; }

    /// <summary>Chance of a "SuitCaseSSR".</summary>
    public float Chest1Rate { get; set; }

    /// <summary>Chance of a "SuitCaseSR".</summary>
    public float Chest2Rate { get; set; }

    public float EggPurchaseTicketRate { get; set; }
    public int RecipeLevel { get; set; }
    public bool HasFire { get; set; }
    public bool HasWater { get; set; }
    public bool HasEarth { get; set; }
    public bool HasRing { get; set; }
    public bool HasEar { get; set; }
    public bool HasNeck { get; set; }
    public bool HasPerf { get; set; }
    public bool HasBroc { get; set; }
    public string? Mob { get; set; }
}
