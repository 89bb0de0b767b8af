namespace Nightlore.Engine;

/// <summary>Finds the known name that is nearest to a misspelt one.</summary>
public static class NearMiss
{
    /// <summary>", did you mean 'x'?" for the closest candidate, or nothing when none is close.</summary>
    public static string Hint(string written, IEnumerable<string> candidates)
    {
        var best = candidates.Select(x => (Name: x, Distance: Distance(written, x))).OrderBy(x => x.Distance).FirstOrDefault();
        return best.Name is not null && best.Distance <= Math.Max(2, written.Length / 3) ? $", did you mean '{best.Name}'?" : "";
    }

    private static int Distance(string a, string b)
    {
        var row = new int[b.Length + 1];
        for (var j = 0; j <= b.Length; j++)
            row[j] = j;
        for (var i = 1; i <= a.Length; i++)
        {
            var diagonal = row[0];
            row[0] = i;
            for (var j = 1; j <= b.Length; j++)
            {
                var replaced = diagonal + (char.ToLowerInvariant(a[i - 1]) == char.ToLowerInvariant(b[j - 1]) ? 0 : 1);
                diagonal = row[j];
                row[j] = Math.Min(replaced, Math.Min(row[j], row[j - 1]) + 1);
            }
        }
        return row[b.Length];
    }
}
