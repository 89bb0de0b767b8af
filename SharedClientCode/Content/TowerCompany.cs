namespace Duskmere;

/// <summary>The opponents on the tower's floors. If a floor has no hand-picked ones, its character appears with those of the last time.</summary>
public static class TowerCompany
{
    /// <summary>The floor's own character comes first.</summary>
    public static IEnumerable<string> On(List<InvestigateFloor> floors, long floor)
    {
        var met = floors[(int)MetOn(floors, floor) - 1];
        return met.Company!.Prepend(met.Mob!);
    }

    /// <returns>The floor for which this company was picked.</returns>
    public static long MetOn(List<InvestigateFloor> floors, long floor)
    {
        var mob = floors[(int)floor - 1].Mob;
        var met = floors.FindLastIndex((int)floor - 1, x => x.Company is not null && x.Mob == mob);
        return met >= 0 ? met + 1 : throw new ContentException($"MainConquestInvestigateFloors.json: nobody knows who stands on floor {floor}.");
    }
}
