using Duskmere;

namespace Nightlore;

/// <summary>Every castle has a cat, and every cat somebody. In each war they live elsewhere.</summary>
public static class WarCats
{
    /// <summary>In the better castles live cats of the school's houses.</summary>
    /// <param name="seed">The same for all who look at the same war.</param>
    /// <returns>By castle: whose cat it is, by the short name.</returns>
    public static Dictionary<string, string> Assign(IEnumerable<WarCastle> castles, int seed)
    {
        var random = new Random(seed);
        var free = Constants.TeamToShortName.ToDictionary(static x => x.Key, static x => x.Value.ToList());
        var cats = new Dictionary<string, string>();
        var others = new List<WarCastle>();
        foreach (var castle in castles)
        {
            if (castle.Points != 2)
                others.Insert(castle.Points > 2 ? 0 : others.Count, castle);
            else if (castle.House is { } house && free.GetValueOrDefault(house) is { Count: > 0 } mates)
                cats[castle.Name] = Take(mates);
        }
        List<string> left = [.. free.Values.SelectMany(static x => x)];
        foreach (var castle in others.Where(_ => left.Count > 0))
            cats[castle.Name] = Take(left);
        return cats;

        string Take(List<string> from)
        {
            var at = random.Next(from.Count);
            var taken = from[at];
            from.RemoveAt(at);
            return taken;
        }
    }
}
