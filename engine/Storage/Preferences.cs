using System.Text.Json;

namespace Nightlore.Engine;

/// <summary>Small settings by key, saved at every change.</summary>
public sealed class Preferences(Host host)
{
    private Dictionary<string, string>? values;

    /// <summary>
    /// Whether the file exists, but can't be read for lack of permission. It isn't overwritten then, and the next access tries to read it again.
    /// </summary>
    private bool isLocked;

    private string File => host.Part<DataFolder>().PathOf("preferences.json");

    private Dictionary<string, string> Values => values is null || isLocked ? values = Read() : values;

    public bool HasKey(string key) => Values.ContainsKey(key);

    public string GetString(string key, string otherwise = "") => Values.GetValueOrDefault(key, otherwise);

    public int GetInt(string key, int otherwise = 0) => int.TryParse(GetString(key), out var value) ? value : otherwise;

    public void SetString(string key, string value)
    {
        if (Values.TryGetValue(key, out var known) && known == value)
            return;
        Values[key] = value;
        Write();
    }

    public void SetInt(string key, int value) => SetString(key, value.ToString(System.Globalization.CultureInfo.InvariantCulture));

    public void DeleteKey(string key)
    {
        if (Values.Remove(key))
            Write();
    }

    public void DeleteAll()
    {
        Values.Clear();
        Write();
    }

    private Dictionary<string, string> Read()
    {
        isLocked = false;
        if (!System.IO.File.Exists(File))
            return [];
        try
        {
            return JsonSerializer.Deserialize<Dictionary<string, string>>(System.IO.File.ReadAllText(File)) ?? [];
        }
        catch (UnauthorizedAccessException)
        {
            isLocked = true;
            return [];
        }
        catch (Exception e) when (e is JsonException or IOException)
        {
            // Renamed rather than deleted, so that nothing is lost.
            Log.Warning($"{File} can't be read and is put aside: {e.Message}");
            System.IO.File.Move(File, File + ".broken", overwrite: true);
            return [];
        }
    }

    private void Write()
    {
        if (isLocked)
        {
            Log.Warning($"{File} can't be read, so it isn't replaced either. Who may use it?");
            return;
        }
        try
        {
            DataFolder.WriteSafely(File, JsonSerializer.SerializeToUtf8Bytes(Values));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The settings can't be saved in {File}: {e.Message}");
        }
    }
}
