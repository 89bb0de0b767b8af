using Duskmere;

namespace Nightlore;

/// <summary>Assigns a cat to each castle. Each cat belongs to a character, and each war draws them anew.</summary>
public static class WarCats
{
    /// <summary>Castles of two points that belong to a school house get a cat of that house.</summary>
    /// <param name="seed">The same for all players of a war, so that they see the same cats.</param>
    /// <returns>The short name of the cat's owner, by castle.</returns>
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
