using System.Collections;
using System.ComponentModel;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;
using Component = Nightlore.Engine.Component;

namespace Nightlore;

/// <summary>
/// The variables of one story. Those that begin with "$SAVE_" are kept in the player's save; "$global." asks the game's own data first.
/// </summary>
public sealed class DialogueVariableStorage : Component, IStoryVariables, INotifyPropertyChanged, IEnumerable<KeyValuePair<string, object>>
{
    /// <summary>Under which the player's name is put for scripts.</summary>
    public const string PLAYER_NAME_KEY = "$global.FirstName";
    public const string CustomSavePrefix = "$SAVE_";
    public const string GlobalPrefix = "$global.";

    private readonly Dictionary<string, object> variables = [];
    private IDataStoreServiceScriptVariableHandler dataStoreService = null!;
    private IMessenger messenger = null!;

    public event PropertyChangedEventHandler? PropertyChanged;

    [Inject]
    public void Construct(IDataStoreServiceScriptVariableHandler dataStoreService, IMessenger messenger) =>
        (this.dataStoreService, this.messenger) = (dataStoreService, messenger);

    public void SetValue(string name, string value) => Set(name, value);

    public void SetValue(string name, float value) => Set(name, value);

    public void SetValue(string name, bool value) => Set(name, value);

    /// <summary>What the save lacks is there, but zero.</summary>
    public bool TryGetValue<T>(string name, out T? value)
    {
        if (TryGetCustomSaveVariableContainedInName(name, out var saved))
        {
            value = messenger.Send(new GetLocalSaveValueMessage<T>(saved, default!));
            return true;
        }
        ValidateVariableName(name);
        if (name.StartsWith(GlobalPrefix, StringComparison.Ordinal) && TryGetGlobal(name[GlobalPrefix.Length..], out value))
            return true;
        var isThere = variables.TryGetValue(name, out var known);
        value = known is T typed ? typed : default;
        return isThere;
    }

    /// <summary>Tells whether there was anything to remove.</summary>
    public bool Remove(string name)
    {
        if (TryGetCustomSaveVariableContainedInName(name, out var saved))
            return messenger.Send(new DeleteLocalSaveValueMessage(saved));
        ValidateVariableName(name);
        if (!variables.Remove(name))
            return false;
        PropertyChanged?.Invoke(this, new(name));
        return true;
    }

    public bool Contains(string name) => variables.ContainsKey(name);

    public void Clear() => variables.Clear();

    public (Dictionary<string, float> Floats, Dictionary<string, string> Strings, Dictionary<string, bool> Bools) GetAllVariables()
    {
        return (Of<float>(), Of<string>(), Of<bool>());

        Dictionary<string, T> Of<T>() => variables.Where(x => x.Value is T).ToDictionary(x => x.Key, x => (T)x.Value);
    }

    public void SetAllVariables(Dictionary<string, float> floats, Dictionary<string, string> strings, Dictionary<string, bool> bools, bool clear = true)
    {
        if (clear)
            variables.Clear();
        foreach (var (name, value) in floats)
            variables[name] = value;
        foreach (var (name, value) in strings)
            variables[name] = value;
        foreach (var (name, value) in bools)
            variables[name] = value;
    }

    /// <summary>Preferences are written as they are set; there is nothing left to flush.</summary>
    public void SavePreferences() { }

    public void WriteCustomSave() => WriteCustomSaveAsync().Forget();

    public static bool IsVariableCustomSavePrefix(string? name) => name?.StartsWith(CustomSavePrefix, StringComparison.Ordinal) == true;

    public static bool TryGetCustomSaveVariableContainedInName(string? name, out string key)
    {
        var isSaved = IsVariableCustomSavePrefix(name);
        key = isSaved ? name![CustomSavePrefix.Length..] : "";
        return isSaved;
    }

    public IEnumerator<KeyValuePair<string, object>> GetEnumerator() => variables.GetEnumerator();

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    private void Set<T>(string name, T value) where T : notnull
    {
        if (TryGetCustomSaveVariableContainedInName(name, out var saved))
        {
            messenger.Send(new SetLocalSaveValueMessage<T>(saved, value));
            return;
        }
        ValidateVariableName(name);
        variables[name] = value;
        PropertyChanged?.Invoke(this, new(name));
    }

    /// <summary>The game's data refuses to give a value as another type; for a story it is there all the same, and zero.</summary>
    private bool TryGetGlobal<T>(string name, out T? value)
    {
        try
        {
            return dataStoreService.TryGetValue(name, out value);
        }
        catch (InvalidCastException)
        {
            value = default;
            return true;
        }
    }

    private async Task WriteCustomSaveAsync()
    {
        if (!await messenger.Send<WriteLocalSaveMessageAsync>())
            Engine.Log.Error("The player's save could not be written after a story changed it.");
    }

    private static void ValidateVariableName(string name)
    {
        if (!name.StartsWith('$'))
            throw new ArgumentException($"{name} is not a valid variable name: Variable names must start with a '$'. (Did you mean to use '${name}'?)");
    }
}
