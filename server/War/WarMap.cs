using Duskmere;

namespace Nightlore.Server;

/// <summary>Makes the castles of a map, with their points and neighbours.</summary>
public static class WarMap
{
    public static Dictionary<string, WarCastle> Create(IReadOnlyDictionary<int, int> castlesByPoints)
    {
        var plan = new WarMapPlan(castlesByPoints);
        var better = 0;
        var castles = plan.Castles.ToDictionary(x => x.Key, x => new WarCastle
        {
            Name = x.Key,
            Points = x.Value.Points,
            HoldPackage = $"CastleHold{x.Value.Points}",
            // Castles of two points belong to the school's houses, whose cats live there.
            House = x.Value.Points > 1 ? Constants.TeamToShortName.GetAt(better++ % Constants.TeamToShortName.Count).Key : null,
            Adjacents = [],
        });
        foreach (var (from, to) in plan.Ways)
        {
            castles[from].Adjacents!.Add(to);
            castles[to].Adjacents!.Add(from);
        }
        return castles;
    }
}
