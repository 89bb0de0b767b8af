using Duskmere;

namespace Nightlore.Server;

/// <summary>What the castles of a map are worth, and which ones border on them.</summary>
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
            // The school's houses keep cats in the better ones.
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
