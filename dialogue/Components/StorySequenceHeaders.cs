/*
 * Holds the settings of a picture story, whose scene object stands where a script has its program.
 * There are no script headers to read, so the constructor itself names the sequence preset, and
 * ApplyPresets looks it up later. Dispose drops the template and gives the handle back, if the
 * object was made with one.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The headers of a story in the form of a sequence of pictures.</summary>
public sealed class StorySequenceHeaders : StoryEventHeaderBase
{
    private AssetHandle<SceneObject> handle;
    private readonly Action<AssetHandle>? release;

    public StorySequenceHeaders(string address, SceneObject? template) : base(address)
    {
        Template = template;
        SetStringValue(DialoguePresetDefaults.DialoguePresetHeaderKey, DialoguePresetDefaults.SequencePresetKey);
    }

    /// <inheritdoc cref="StoryEventScriptHeaders(string, AssetHandle{StoryProgram}, Action{AssetHandle})"/>
    public StorySequenceHeaders(string address, AssetHandle<SceneObject> handle, Action<AssetHandle> release) : this(address, handle.Result) =>
        (this.handle, this.release) = (handle, release);

    public SceneObject? Template { get; set; }

    public override void ApplyPresets(StoryPresets presets)
    {
        var key = GetStringValue(DialoguePresetDefaults.DialoguePresetHeaderKey, DialoguePresetDefaults.SequencePresetKey)!;
        // Unlike a script's headers, these take both presets where both exist, first the given one
        // and then the built-in one of the same key. A key that neither knows changes nothing and
        // logs nothing.
        if (presets.Headers?.GetValueOrDefault(key) is { } own)
            ApplyDialogueHeaderPreset(own);
        if (DialoguePresetDefaults.GetDefaultHeaderByPreset(key) is { } usual)
            ApplyDialogueHeaderPreset(usual);
    }

    public override void Dispose()
    {
        base.Dispose();
        Template = null;
        if (handle.IsValid)
            release?.Invoke(handle);
        handle = default;
    }
}
