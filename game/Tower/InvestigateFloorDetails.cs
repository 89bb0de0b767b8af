using Duskmere;

namespace Nightlore;

/// <summary>A floor that can be investigated, as lists show it.</summary>
public sealed class InvestigateFloorDetails(InvestigateFloor floor, int index)
{
    private PackagePayout? recipes;

    /// <summary>The index, counted from 0.</summary>
    public int FloorIndex => index;
    public int Floor => index + 1;
    public string FloorName => $"InvFloorName{Floor}";
    public int RankXp => floor.RankXp;
    public long Gold => floor.Gold;
    public int Dust => floor.Dust;
    public string MobIcon => $"Thumbnails/{floor.Mob}.png[Square]";
    public bool HasRecipes => floor.RecipeKinds().Any();

    /// <summary>One of each thing that the floor can give.</summary>
    public PackagePayout PackagePayout => floor.PossibleYield();

    public PackagePayout Recipes => recipes ??= CreateRecipes();

    private PackagePayout CreateRecipes()
    {
        var payout = new PackagePayout();
        foreach (var kind in floor.RecipeKinds())
            payout.AddRecipes($"{Tables.RECIPE_PREFIX}{kind}{floor.RecipeLevel}", 1);
        return payout;
    }
}
