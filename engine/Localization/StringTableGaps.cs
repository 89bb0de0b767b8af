namespace Nightlore.Engine;

/// <summary>Finds texts that one language lacks and others have.</summary>
public static class StringTableGaps
{
    /// <summary>Lines such as "UI/Close: ko, zh-CN".</summary>
    /// <param name="english">Entries whose English text isn't in the tables, by table: stories contain their own.</param>
    public static IEnumerable<string> Find(StringTables tables, IReadOnlyDictionary<string, IReadOnlyCollection<string>>? english = null)
    {
        foreach (var table in tables.Names.Union(english?.Keys ?? []).Order())
        {
            var elsewhere = english?.GetValueOrDefault(table) ?? [];
            var all = tables.Locales.SelectMany(x => tables.EntriesOf(table, x).Keys).Union(elsewhere).Order(StringComparer.Ordinal);
            foreach (var entry in all)
            {
                var lacking = tables.Locales.Where(x => !tables.EntriesOf(table, x).ContainsKey(entry) && !(x.Code == "en" && elsewhere.Contains(entry)))
                    .Select(x => x.Code).ToArray();
                if (lacking.Length > 0)
                    yield return $"{table}/{entry}: {string.Join(", ", lacking)}";
            }
        }
    }
}
