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

    /// <summary>The floor's own character, in front of the others.</summary>
    public string? Mob { get; set; }

    /// <summary>The other opponents. If it is null, <see cref="TowerCompany"/> chooses them.</summary>
    public List<string>? Company { get; set; }

    /// <summary>The background of the fight, if it isn't that of the section.</summary>
    public string? Place { get; set; }

    /// <summary>One of everything that the floor can give, to show it.</summary>
    public PackagePayout PossibleYield()
    {
        var loot = new PackagePayout();
        foreach (var kind in RecipeKinds()) loot.AddRecipes($"{Tables.RECIPE_PREFIX}{kind}{RecipeLevel}", 1);
        if (Chest1Rate > 0) loot.AddChests("SuitCaseSSR", 1);
        if (Chest2Rate > 0) loot.AddChests("SuitCaseSR", 1);
        if (EggPurchaseTicketRate > 0) loot.AddTickets(Constants.EGG_PURCHASE_TICKET, 1);
        loot.AddImproveItems(ImproveItemName.PeculiarDust, 1);
        loot.AddCurrency(Constants.GOLD, 1);
        return loot;
    }

    /// <summary>Kinds of recipes that the floor drops.</summary>
    public IEnumerable<string> RecipeKinds()
    {
        if (HasFire) yield return "Fire";
        if (HasWater) yield return "Water";
        if (HasEarth) yield return "Earth";
        if (HasRing) yield return "Ring";
        if (HasEar) yield return "Ear";
        if (HasNeck) yield return "Neck";
        if (HasPerf) yield return "Perf";
        if (HasBroc) yield return "Broc";
    }
}
