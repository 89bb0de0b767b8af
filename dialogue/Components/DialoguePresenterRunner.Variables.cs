using System.Text.Json;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialoguePresenterRunner
{
    private static readonly JsonSerializerOptions saveFormat = new() { WriteIndented = true };

    /// <summary>Variables of a story as they are saved: each name has the same index as its value.</summary>
    public sealed record SaveData(
        string[]? floatKeys, float[]? floatValues, string[]? stringKeys, string[]? stringValues, string[]? boolKeys, bool[]? boolValues);

    /// <summary>Keeps the story's own variables under a key of the settings.</summary>
    public void SaveStateToPreferences(string key)
    {
        var (floats, strings, bools) = VariableStorage.GetAllVariables();
        var data = new SaveData([.. floats.Keys], [.. floats.Values], [.. strings.Keys], [.. strings.Values], [.. bools.Keys], [.. bools.Values]);
        Host.Part<Preferences>().SetString(key, JsonSerializer.Serialize(data, saveFormat));
    }

    /// <summary>Puts back what was kept, in place of all variables. What can't be read changes nothing.</summary>
    public bool LoadStateFromPreferences(string key)
    {
        if (!Host.Part<Preferences>().HasKey(key))
        {
            presenter?.LogWarning("Attempted to load the runner previous state but found none saved");
            return false;
        }
        try
        {
            var data = JsonSerializer.Deserialize<SaveData>(Host.Part<Preferences>().GetString(key)) ?? throw new ArgumentException("The saved text is empty");
            VariableStorage.SetAllVariables(Pair(data.floatKeys, data.floatValues, "numeric"), Pair(data.stringKeys, data.stringValues, "string"),
                Pair(data.boolKeys, data.boolValues, "boolean"));
            return true;
        }
        catch (Exception e) when (e is ArgumentException or JsonException)
        {
            Log.Error($"Unable to load saved data: {e.Message}");
            return false;
        }
    }

    private static Dictionary<string, T> Pair<T>(string[]? keys, T[]? values, string kind)
    {
        if (keys is null && values is null)
            throw new ArgumentException($"Provided JSON string was not able to extract {kind} variables");
        if (keys?.Length != values?.Length)
            throw new ArgumentException($"Number of keys and values of {kind} variables does not match");
        return keys!.Zip(values!).ToDictionary(x => x.First, x => x.Second);
    }
}
