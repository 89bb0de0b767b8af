/*
 * Declares access to named values of three types, singly through SetValue and TryGetValue, or in
 * bulk with one dictionary per type, the form that GetAllVariables returns and SetAllVariables
 * accepts.
 */
using System.Diagnostics.CodeAnalysis;

namespace Brindle;

/// <summary>Variables that all stories share: texts, numbers and flags.</summary>
public interface IDataStoreServiceScriptVariableHandler
{
    IEnumerator<KeyValuePair<string, object?>> GetScriptVarsEnumerator();
    void SetAllVariables(Dictionary<string, float> floats, Dictionary<string, string> strings, Dictionary<string, bool> bools, bool clear = true);
    (Dictionary<string, float> Floats, Dictionary<string, string> Strings, Dictionary<string, bool> Bools) GetAllVariables();
    void SetValue(string name, string value);
    void SetValue(string name, float value);
    void SetValue(string name, bool value);
    /// <summary>
    /// On false, value may be null even for a non-nullable T.
    /// </summary>
    bool TryGetValue<T>(string name, [MaybeNullWhen(false)] out T value);
    void Clear();
    bool Contains(string name);
}
