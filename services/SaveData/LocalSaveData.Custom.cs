using Duskmere;

namespace Nightlore;

/// <summary>Values that features keep under names of their own, one store for each type.</summary>
public sealed partial class LocalSaveData
{
    private static readonly ClientVariable[] clientVariables = Enum.GetValues<ClientVariable>();

    public void SetCustomString(string key, string? value) => (CustomStrings ??= [])[key] = value;

    public void SetCustomBool(string key, bool value) => (CustomBools ??= [])[key] = value;

    public void SetCustomFloat(string key, float value) => (CustomFloats ??= [])[key] = value;

    public void SetCustomLong(string key, long value) => (CustomLongs ??= [])[key] = value;

    public string? GetCustomString(string key, string? otherwise) => CustomStrings?.GetValueOrDefault(key, otherwise) ?? otherwise;

    public string? GetCustomString(ClientVariable variable, string? otherwise) => GetCustomString(variable.ToString(), otherwise);

    public string? GetClientVariable(ClientVariable variable, string? otherwise) => GetCustomString(variable, otherwise);

    public bool GetCustomBool(string key, bool otherwise) => CustomBools?.GetValueOrDefault(key, otherwise) ?? otherwise;

    public float GetCustomFloat(string key, float otherwise) => CustomFloats?.GetValueOrDefault(key, otherwise) ?? otherwise;

    public long GetCustomLong(string key, long otherwise) => CustomLongs?.GetValueOrDefault(key, otherwise) ?? otherwise;

    public bool EraseCustomString(string key) => CustomStrings?.Remove(key) ?? false;

    public bool EraseCustomBool(string key) => CustomBools?.Remove(key) ?? false;

    public bool EraseCustomFloat(string key) => CustomFloats?.Remove(key) ?? false;

    public bool EraseCustomLong(string key) => CustomLongs?.Remove(key) ?? false;

    /// <summary>From every store that has it.</summary>
    public bool EraseCustomWithName(string key) => EraseCustomString(key) | EraseCustomBool(key) | EraseCustomLong(key) | EraseCustomFloat(key);

    public Type? GetCustomValueType(string key) => FindCustom(key)?.GetType();

    public IConvertible? GetCustomAsConvertableValue(string key, IConvertible? otherwise) => FindCustom(key) ?? otherwise;

    /// <summary>Text, bool, float or long; the given value for any other type.</summary>
    public T GetCustom<T>(string key, T otherwise) => StoreOf<T>() is { } store && store.TryGetValue(key, out var value) ? value ?? otherwise : otherwise;

    public void SetCustom<T>(string key, T value)
    {
        if (typeof(T) == typeof(string))
            CustomStrings ??= [];
        else if (typeof(T) == typeof(bool))
            CustomBools ??= [];
        else if (typeof(T) == typeof(float))
            CustomFloats ??= [];
        else if (typeof(T) == typeof(long))
            CustomLongs ??= [];
        if (StoreOf<T>() is { } store)
            store[key] = value;
    }

    public bool EraseCustom<T>(string key) => StoreOf<T>()?.Remove(key) ?? false;

    public void SetClientVariables(IReadOnlyDictionary<ClientVariable, string>? variables)
    {
        foreach (var (variable, value) in variables ?? new Dictionary<ClientVariable, string>())
            SetCustomString(variable.ToString(), value);
    }

    /// <summary>Every one there is, set or not.</summary>
    public Dictionary<ClientVariable, string?> GetAllClientVariables() => clientVariables.ToDictionary(static x => x, x => GetClientVariable(x, null));

    public void EraseAllClientVariables()
    {
        foreach (var variable in clientVariables)
            EraseCustomString(variable.ToString());
    }

    private IConvertible? FindCustom(string key)
    {
        if (CustomStrings?.GetValueOrDefault(key) is { } text)
            return text;
        if (CustomFloats is not null && CustomFloats.TryGetValue(key, out var number))
            return number;
        if (CustomLongs is not null && CustomLongs.TryGetValue(key, out var count))
            return count;
        return CustomBools is not null && CustomBools.TryGetValue(key, out var flag) ? flag : null;
    }

    private Dictionary<string, T>? StoreOf<T>() =>
        CustomStrings as Dictionary<string, T> ?? CustomBools as Dictionary<string, T> ?? CustomFloats as Dictionary<string, T>
            ?? CustomLongs as Dictionary<string, T>;
}
