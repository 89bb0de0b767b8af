using Duskmere;

namespace Nightlore.Server;

/// <summary>The castles of a map: rings of one, two and three points, and the ways between them. Whoever wants the middle must climb.</summary>
public static class WarMap
{
    public static Dictionary<string, WarCastle> Create(IReadOnlyDictionary<int, int> castlesByPoints)
    {
        var castles = castlesByPoints.OrderBy(x => x.Key)
            .SelectMany(x => Enumerable.Range(0, x.Value).Select(place => new WarCastle
            {
                Name = Name(x.Key, place),
                Points = x.Key,
                HoldPackage = $"CastleHold{x.Key}",
                // The school's houses keep cats in the better ones.
                House = x.Key > 1 ? Constants.TeamToShortName.GetAt((place + (x.Key - 2) * castlesByPoints[2]) % Constants.TeamToShortName.Count).Key : null,
                Adjacents = [],
            }))
            .ToDictionary(x => x.Name);
        foreach (var (points, count) in castlesByPoints)
        {
            for (var place = 0; place < count; place++)
            {
                Join(Name(points, place), Name(points, (place + 1) % count));
                if (castlesByPoints.TryGetValue(points + 1, out var further))
                    Join(Name(points, place), Name(points + 1, place * further / count));
            }
        }
        return castles;

        void Join(string one, string other)
        {
            if (one == other || castles[one].Adjacents!.Contains(other))
                return;
            castles[one].Adjacents!.Add(other);
            castles[other].Adjacents!.Add(one);
        }
    }

    private static string Name(int points, int place) => $"{(char)('a' + points - 1)}{place}";
}
