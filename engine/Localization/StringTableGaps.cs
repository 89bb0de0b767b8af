namespace Nightlore.Engine;

/// <summary>Finds texts that one language lacks and others have.</summary>
public static class StringTableGaps
{
    /// <summary>Lines such as "UI/Close: ko, zh-CN".</summary>
    public static IEnumerable<string> Find(StringTables tables)
    {
        foreach (var table in tables.Names.Order())
        {
            var all = tables.Locales.SelectMany(x => tables.EntriesOf(table, x).Keys).Distinct().Order(StringComparer.Ordinal);
            foreach (var entry in all)
            {
                var lacking = tables.Locales.Where(x => !tables.EntriesOf(table, x).ContainsKey(entry)).Select(x => x.Code).ToArray();
                if (lacking.Length > 0)
                    yield return $"{table}/{entry}: {string.Join(", ", lacking)}";
            }
        }
    }
}
