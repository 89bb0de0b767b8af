/*
 * Answers the messages by which stories read, set, delete and write saved values, from a
 * dictionary loaded once out of the preferences. Setting and deleting change only memory; the
 * write message stores the whole dictionary as JSON.
 */
using System.Text.Json;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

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
        // Loaded before the handlers are registered, since they read from it. With nothing stored,
        // "{}" gives an empty dictionary.
        values = JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(preferences.GetString(PreferenceKey, "{}"))!;
        // Values of other types find no handler here, so a new type needs its own Register call.
        Register<string>();
        Register<float>();
        Register<bool>();
        // The reply tells whether the key was there.
        messenger.Register<SampleLocalSave, DeleteLocalSaveValueMessage>(this, static (x, message) => message.Reply(x.values.Remove(message.Key)));
        messenger.Register<SampleLocalSave, WriteLocalSaveMessageAsync>(this, static (x, message) => message.Reply(x.Write()));
    }

    public void Dispose() => messenger.UnregisterAll(this);

    private void Register<T>()
    {
        messenger.Register<SampleLocalSave, GetLocalSaveValueMessage<T>>(this, static (x, message) => message.Reply(x.Get(message.Key, message.DefaultValue)));
        messenger.Register<SampleLocalSave, SetLocalSaveValueMessage<T>>(this,
            static (x, message) => x.values[message.Key] = JsonSerializer.SerializeToElement(message.Value));
    }

    /// <summary>
    /// Gives the default for a missing key and for a stored value of another type: text read as a
    /// float throws JsonException.
    /// </summary>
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
