/*
 * Gathers a story's settings from its script and from presets. The constructor copies the headers
 * of the start node into the base class, where the typed getters read them, so these no longer
 * need the program. ApplyPresets reads the preset's name from those headers and therefore has to
 * follow. The AtNode methods ask the program on each call and give their fallback once Dispose has
 * cleared it.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The headers of a story written as a script.</summary>
public sealed class StoryEventScriptHeaders : StoryEventHeaderBase
{
    private AssetHandle<StoryProgram> handle;
    private readonly Action<AssetHandle>? release;

    public StoryEventScriptHeaders(string address, StoryProgram? program) : base(address)
    {
        Project = program;
        ApplyHeadersFromScriptProject(program);
    }

    /// <param name="handle">From now on held by the headers, which give it back with their end.</param>
    public StoryEventScriptHeaders(string address, AssetHandle<StoryProgram> handle, Action<AssetHandle> release) : this(address, handle.Result) =>
        (this.handle, this.release) = (handle, release);

    public StoryProgram? Project { get; set; }
    public string StartNode { get; set; } = StoryProgram.StartNode;
    public bool DontDestroyOnComplete => GetBoolValue(nameof(DontDestroyOnComplete));
    public bool EnableRecording => GetBoolValue(nameof(EnableRecording));

    /// <summary>
    /// Assigning Project doesn't lead here, so a program set later needs its own call. Without a
    /// program or a start node nothing is set, and earlier headers stay.
    /// </summary>
    public void ApplyHeadersFromScriptProject(StoryProgram? program)
    {
        foreach (var (key, values) in program?.FindNode(StoryProgram.StartNode)?.Headers ?? new Dictionary<string, List<string>>())
            SetHeaderValue(key, [.. values]);
    }

    public override void ApplyPresets(StoryPresets presets)
    {
        var key = GetStringValue(DialoguePresetDefaults.DialoguePresetHeaderKey) ?? DialoguePresetDefaults.StoryEventPresetKey;
        // The given presets go before the built-in ones. If neither has the key, the error is
        // logged and the headers stay as they are.
        if (GetHeaderPreset(key, presets) is { } preset)
            ApplyDialogueHeaderPreset(preset);
        else
            Engine.Log
                .Error($"{Address}: there is no preset '{key}'{NearMiss.Hint(key, DialoguePresetDefaults.DefaultHeaders.Keys.Concat(presets.Headers?.Keys.AsEnumerable() ?? []))}");
    }

    public DialogueHeaderPreset? GetHeaderPreset(string key, StoryPresets presets) =>
        presets.Headers?.GetValueOrDefault(key) ?? DialoguePresetDefaults.GetDefaultHeaderByPreset(key);

    /// <summary>
    /// A missing program, node or key and an empty list all end in the fallback; of the values "a"
    /// and "b", "a" is returned.
    /// </summary>
    public string? GetStringValueAtNode(string node, string key, string? otherwise = null) =>
        Project?.FindNode(node)?.Headers.GetValueOrDefault(key) is [var first, ..] ? first : otherwise;

    public bool GetBoolValueAtNode(string node, string key, bool otherwise = false) =>
        bool.TryParse(GetStringValueAtNode(node, key), out var value) ? value : otherwise;

    public override void Dispose()
    {
        base.Dispose();
        Project = null;
        // Headers made from a bare program have no release action, so nothing is given back for
        // them.
        if (handle.IsValid)
            release?.Invoke(handle);
        handle = default;
    }
}
