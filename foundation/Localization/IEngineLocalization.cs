using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>Adds the choice of languages to <see cref="ILocalization"/>, for classes that need more than a text by its key.</summary>
public interface IEngineLocalization : ILocalization
{
    StringTables EngineLocalization { get; }

    /// <summary>The tables of the texts, under the name that stories and chats use.</summary>
    StringTables StringDatabase => EngineLocalization;
    void SetSelectedLocale(Locale locale);
    Locale GetSelectedLocale();
    IReadOnlyList<Locale> GetLocales();
    Locale? GetLocale(string localeCode);
    event Action? OnLocaleChanged;

    /// <summary>All handlers are awaited, in their order, before the language changes.</summary>
    event Func<Locale, Task>? BeforeSetSelectedLocaleAsyncCallback;
    bool TryEvaluateSelector(ISelectorInfo selectorInfo);
    bool TryGetTableAndEntry(string? key, out string? table, out string? entry, string? defaultTable = null);
}

/// <summary>Finds the values for placeholders of texts in the game's data.</summary>
public interface IDataStoreLocalizationSource : ISource
{
    IEngineLocalization? Service { get; set; }
}

public sealed class BrindleDataStoreSource : IDataStoreLocalizationSource
{
    public IEngineLocalization? Service { get; set; }

    public bool TryEvaluateSelector(ISelectorInfo selectorInfo) => Service?.TryEvaluateSelector(selectorInfo) ?? false;
}

public static class bbLocalizationUtility
{
    /// <summary>Splits "Table/Entry" at the first slash. A key without a slash belongs to the default table, which may be null.</summary>
    public static bool TryGetTableAndEntry(string? key, out string? table, out string? entry, string? defaultTable = null)
    {
        (table, entry) = (null, null);
        if (string.IsNullOrEmpty(key))
            return false;
        var cut = key.IndexOf('/');
        (table, entry) = cut < 0 ? (defaultTable, key) : (key[..cut], key[(cut + 1)..]);
        return true;
    }
}
