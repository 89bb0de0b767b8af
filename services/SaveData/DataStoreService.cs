/*
 * Two separate stores sit behind one service. Selectors of localized texts go to the registered
 * handlers, which work out their answer when asked. Script variables lie in one dictionary that
 * the setters fill and stories share. A save takes them out split by type and puts them back the
 * same way, so a variable has to be a float, a string or a bool.
 */
using System.Diagnostics.CodeAnalysis;
using Brindle;
using SmartFormat.Core.Extensions;

namespace Nightlore;

/// <summary>The game's values by name: localized texts get them from handlers, stories as variables that all of them share.</summary>
[GameService]
public sealed class DataStoreService : IDataStoreService, IDataStoreServiceScriptVariableHandler
{
    private readonly List<DataStoreHandler> handlers = [];
    /// <summary>
    /// A name holds one value of whatever type: setting "a" to 2 and then to true leaves only true.
    /// </summary>
    private readonly Dictionary<string, object?> scriptVars = [];

    public void AddHandler(DataStoreHandler handler) => handlers.Add(handler);

    public void RemoveHandler(DataStoreHandler handler) => handlers.Remove(handler);

    public bool TryEvaluateSelector(ISelectorInfo selectorInfo)
    {
        // Handlers are asked in the order they were added, and the first to return true ends the
        // search.
        foreach (var handler in handlers)
        {
            if (handler(selectorInfo))
                return true;
        }
        return false;
    }

    public IEnumerator<KeyValuePair<string, object?>> GetScriptVarsEnumerator() => scriptVars.GetEnumerator();

    public void SetValue(string name, string value) => scriptVars[name] = value;

    public void SetValue(string name, float value) => scriptVars[name] = value;

    public void SetValue(string name, bool value) => scriptVars[name] = value;

    public bool TryGetValue<T>(string name, [MaybeNullWhen(false)] out T value)
    {
        var found = scriptVars.TryGetValue(name, out var stored);
        // T must be the type that was stored: a float asked for as an int throws
        // InvalidCastException.
        value = found ? (T)stored! : default;
        return found;
    }

    public bool Contains(string name) => scriptVars.ContainsKey(name);

    public void Clear() => scriptVars.Clear();

    public void SetAllVariables(Dictionary<string, float> floats, Dictionary<string, string> strings, Dictionary<string, bool> bools, bool clear = true)
    {
        if (clear)
            Clear();
        // A name given in several dictionaries ends with the last type written, so bool wins over
        // string, and string over float.
        foreach (var (name, value) in floats)
            SetValue(name, value);
        foreach (var (name, value) in strings)
            SetValue(name, value);
        foreach (var (name, value) in bools)
            SetValue(name, value);
    }

    public (Dictionary<string, float> Floats, Dictionary<string, string> Strings, Dictionary<string, bool> Bools) GetAllVariables()
    {
        return (Of<float>(), Of<string>(), Of<bool>());

        Dictionary<string, T> Of<T>() => scriptVars.Where(static x => x.Value is T).ToDictionary(static x => x.Key, static x => (T)x.Value!);
    }
}
