using System.Text.Json;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The short names from the content folder. There is no home screen here, so its lines are read like any other story.</summary>
public sealed class FolderStoryPresets : IStoryPresetsSource
{
    public Task<StoryPresets> ReadAsync()
    {
        var presets = new Duskmere.ContentFolder(Path.Combine(Engine.ContentFolder.Find(), "data", "Prd6")).Read<StoryPresets>(ContentStoryPresets.FileName);
        presets.Headers![DialoguePresetDefaults.HomeTachiePresetKey] = presets.Headers[DialoguePresetDefaults.StoryEventPresetKey];
        return Task.FromResult(presets);
    }
}

/// <summary>There is no player's name here.</summary>
public sealed class SampleNames : IPlayerNameInputHandler
{
    public bool CanShowName() => true;

    public string GetPlayerFirstName() => Host.Current.Part<StringTables>().Get("UI", "StoryNewcomer");
}

/// <summary>Keeps what stories save among the settings of this device, in place of a player's save.</summary>
public sealed class SampleLocalSave : IDisposable
{
    private const string PreferenceKey = "gallery-story-variables";

    private readonly IMessenger messenger;
    private readonly Preferences preferences = Host.Current.Part<Preferences>();
    private readonly Dictionary<string, JsonElement> values;

    public SampleLocalSave(IMessenger messenger)
    {
        this.messenger = messenger;
        values = JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(preferences.GetString(PreferenceKey, "{}"))!;
        Register<string>();
        Register<float>();
        Register<bool>();
        messenger.Register<SampleLocalSave, DeleteLocalSaveValueMessage>(this, static (x, message) => message.Reply(x.values.Remove(message.Key)));
        messenger.Register<SampleLocalSave, WriteLocalSaveMessageAsync>(this, static (x, message) => message.Reply(x.Write()));
    }

    public void Dispose() => messenger.UnregisterAll(this);

    private void Register<T>()
    {
        messenger.Register<SampleLocalSave, GetLocalSaveValueMessage<T>>(this, static (x, message) => message.Reply(x.Get(message.Key, message.DefaultValue)));
        messenger.Register<SampleLocalSave, SetLocalSaveValueMessage<T>>(this, static (x, message) => x.values[message.Key] = JsonSerializer.SerializeToElement(message.Value));
    }

    private T Get<T>(string key, T otherwise)
    {
        try
        {
            return values.TryGetValue(key, out var value) ? value.Deserialize<T>()! : otherwise;
        }
        catch (JsonException)
        {
            return otherwise;
        }
    }

    private bool Write()
    {
        preferences.SetString(PreferenceKey, JsonSerializer.Serialize(values));
        return true;
    }
}
