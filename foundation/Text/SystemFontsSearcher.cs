/*
 * Collects the wanted font names of the languages and compares them with the installed ones.
 * AddSearchSetting must run for the languages before Visit. The names that Visit returns then
 * serve as keys for TryGetSettings and TryGetLocale.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Finds which of the named fonts are installed. A font belongs to the first language whose settings name it.</summary>
public sealed class SystemFontsSearcher
{
    private readonly Dictionary<FontName, (Locale Locale, DynamicSystemFontGenerationSettings Settings)> wanted = [];

    public bool IsEmpty => wanted.Count == 0;

    public bool AddSearchSetting(Locale locale, SystemFontFallbackSettings record)
    {
        // TryAdd keeps the first entry, so the order of the calls decides which language and
        // settings a shared name gets.
        foreach (var name in record.DefaultAtlasSettings.FontNames)
            wanted.TryAdd(name, (locale, record.DefaultAtlasSettings));
        return record.DefaultAtlasSettings.FontNames.Count > 0;
    }

    /// <summary>Reads lines such as "Family - Style" until all named fonts are found.</summary>
    public List<FontName> Visit(IEnumerable<string> installed)
    {
        // A copy, because found names are removed from it while the lookups still need the full
        // dictionary.
        var pending = wanted.Keys.ToHashSet();
        var found = new List<FontName>();
        if (pending.Count == 0)
            return found;
        foreach (var line in installed)
        {
            var name = FontName.FromLine(line);
            // Remove is both the test and the guard against duplicates: a second line with the
            // same name finds nothing to remove.
            if (!FontName.IsValid(name) || !pending.Remove(name))
                continue;
            found.Add(name);
            if (pending.Count == 0)
                break;
        }
        return found;
    }

    public bool TryGetSettings(FontName name, out DynamicSystemFontGenerationSettings? settings)
    {
        var isKnown = wanted.TryGetValue(name, out var found);
        settings = found.Settings;
        return isKnown;
    }

    public bool TryGetLocale(FontName name, out Locale? locale)
    {
        var isKnown = wanted.TryGetValue(name, out var found);
        locale = found.Locale;
        return isKnown;
    }
}
