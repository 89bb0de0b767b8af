/*
 * Keeps a story's settings as lists of texts by header name, and reads them as text, switches or
 * enum members. The named properties hold nothing themselves: each looks its header up again
 * through GetStringValue, GetBoolValue or GetEnumValueOptional, so a change shows at the next
 * read. Headers set by the story have to be in place before ApplyDialogueHeaderPreset runs, since
 * that fills only the names still missing.
 */
using Duskmere;

namespace Nightlore;

/// <summary>The settings at the head of a story: who presents it, where, and what is switched on. Names of headers ignore their case.</summary>
public abstract class StoryEventHeaderBase(string address) : IDisposable
{
    private Dictionary<string, List<string>> headers = new(StringComparer.OrdinalIgnoreCase);

    public string Address { get; set; } = address;
    public string BaseFilename => Path.GetFileNameWithoutExtension(Address);
    public string? HeaderPresenter => GetStringValue("Presenter");
    public string? HeaderPopupName => GetStringValue("Popup");
    public string? HeaderSceneName => GetStringValue("Scene");

    /// <summary>Uses the script's own text where the string tables have none.</summary>
    public bool UseScriptText => GetBoolValue(nameof(UseScriptText));
    public bool UseExistingPresenter => GetBoolValue(nameof(UseExistingPresenter));
    public bool DisableResourcesLoading => GetBoolValue(nameof(DisableResourcesLoading));
    public bool StartScriptWhileResourcesLoading => GetBoolValue(nameof(StartScriptWhileResourcesLoading));
    public bool Logging => GetBoolValue(nameof(Logging));
    public bool ShowAssetLoading => GetBoolValue(nameof(ShowAssetLoading));
    public bool DisableInput => GetBoolValue(nameof(DisableInput));
    public bool DisableScriptStart => GetBoolValue(nameof(DisableScriptStart));
    public bool DisableScriptEnd => GetBoolValue(nameof(DisableScriptEnd));
    public bool DisableAutoplay => GetBoolValue(nameof(DisableAutoplay));
    public bool DisableFastForward => GetBoolValue(nameof(DisableFastForward));
    public bool DisableSkip => GetBoolValue(nameof(DisableSkip));

    public bool DisableSkipConfirmation
    {
        get => GetBoolValue(nameof(DisableSkipConfirmation));
        set => SetBoolValue(nameof(DisableSkipConfirmation), value);
    }

    public DialogueHeaderAudioScopeOptions? AudioScope
    {
        get => GetEnumValueOptional<DialogueHeaderAudioScopeOptions>(nameof(AudioScope));
        set
        {
            // Null removes the header altogether, so ContainsKey denies it and a preset may fill
            // it again.
            if (value is { } option)
                SetStringValue(nameof(AudioScope), option.ToString());
            else
                headers.Remove(nameof(AudioScope));
        }
    }

    /// <summary>
    /// Only the first value counts; a missing header and an empty list both give the default.
    /// </summary>
    public string? GetStringValue(string key, string? otherwise = null) => HeaderValue(key) is [var first, ..] ? first : otherwise;

    /// <summary>
    /// The default also answers when the header is there but its text can't be parsed as a switch.
    /// </summary>
    public bool GetBoolValue(string key, bool otherwise = false) => TryGetBoolValue(key, out var value) ? value : otherwise;

    public bool TryGetBoolValue(string key, out bool value) => CommandArgs.TryParseBool(GetStringValue(key), out value);

    /// <exception cref="ArgumentException">The value is no member.</exception>
    public T GetEnumValue<T>(string key, T otherwise) where T : struct, Enum => GetEnumValueOptional<T>(key) ?? otherwise;

    /// <summary>
    /// A missing header gives null without parsing. Enum.Parse minds the case of the value,
    /// although header names don't.
    /// </summary>
    public T? GetEnumValueOptional<T>(string key) where T : struct, Enum => GetStringValue(key) is { } text ? Enum.Parse<T>(text) : null;

    /// <summary>
    /// Hands out the stored list itself, so changes to it change the header.
    /// </summary>
    public List<string>? HeaderValue(string key) => headers.GetValueOrDefault(key);

    /// <summary>
    /// Keeps the caller's list, which a later AddStringValue extends.
    /// </summary>
    public void SetHeaderValue(string key, List<string> values) => headers[key] = values;

    public bool ContainsKey(string key) => headers.ContainsKey(key);

    /// <summary>
    /// Looks through all values of the header, and compares them with their case.
    /// </summary>
    public bool ContainsStringValue(string key, string value) => HeaderValue(key)?.Contains(value) == true;

    public void SetStringValue(string key, string value) => headers[key] = [value];

    public void AddStringValue(string key, string value)
    {
        // With "a" stored, adding "b" gives "a", "b", and GetStringValue still returns "a".
        if (HeaderValue(key) is { } values)
            values.Add(value);
        else
            SetStringValue(key, value);
    }

    public void SetBoolValue(string key, bool value) => SetStringValue(key, value.ToString());

    /// <summary>Fills what the story doesn't set itself.</summary>
    public void ApplyDialogueHeaderPreset(DialogueHeaderPreset preset)
    {
        foreach (var (header, value) in preset.GatherProperties())
        {
            // What is there wins, even over a second preset, which fills only what the first left
            // open.
            if (!ContainsKey(header))
                SetStringValue(header, $"{value}");
        }
    }

    /// <summary>From the preset that the story names, or the usual one of its kind.</summary>
    public abstract void ApplyPresets(StoryPresets presets);

    /// <summary>
    /// Swaps in an empty dictionary, so later reads give defaults instead of failing, and lists
    /// handed out earlier stay as they are.
    /// </summary>
    public virtual void Dispose() => headers = new(StringComparer.OrdinalIgnoreCase);
}
