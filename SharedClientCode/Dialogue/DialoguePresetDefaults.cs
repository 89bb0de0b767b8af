/*
 * Supplies built-in header bundles for four kinds of dialogue, which GetDefaultHeaderByPreset
 * finds by name in DefaultHeaders. The bundles are built once and shared: the dictionary is
 * exposed read-only, but its presets have setters, so a change to one shows in every later lookup.
 */
namespace Duskmere;

public static class DialoguePresetDefaults
{
    /// <summary>
    /// Unlike the four names below, this is no key of DefaultHeaders.
    /// </summary>
    public const string DialoguePresetHeaderKey = "Preset";
    public const string StoryEventPresetKey = "StoryPreset";
    public const string TutorialPresetKey = "TutorialPreset";
    public const string HomeTachiePresetKey = "HomeTachiePreset";
    public const string SequencePresetKey = "SequencePreset";

    /// <summary>
    /// Headers left out stay null and GatherProperties skips them, so the tutorial bundle yields no
    /// Scene. False and AudioScope None are set values and are yielded.
    /// </summary>
    public static IReadOnlyDictionary<string, DialogueHeaderPreset> DefaultHeaders { get; } =
        new Dictionary<string, DialogueHeaderPreset>(StringComparer.OrdinalIgnoreCase)
        {
            [StoryEventPresetKey] = new()
            {
                Presenter = "StoryPresenter", Popup = "StoryEvent", Scene = "StoryScene", AudioScope = DialogueHeaderAudioScopeOptions.StoryEvent,
                EnableRecording = false, Logging = false, ShowAssetLoading = true,
            },
            [TutorialPresetKey] = new()
            {
                Presenter = "TutorialPresenter", Popup = "TutorialEvent", AudioScope = DialogueHeaderAudioScopeOptions.None,
                EnableRecording = false, Logging = false, DisableSkipConfirmation = true,
            },
            [HomeTachiePresetKey] = new()
            {
                Presenter = "HomeTachiePresenter", Popup = "Home", Scene = "StoryScene", AudioScope = DialogueHeaderAudioScopeOptions.None,
                EnableRecording = false, Logging = true, DisableSkipConfirmation = true,
            },
            [SequencePresetKey] = new()
            {
                Presenter = "StoryPresenter", Popup = "Sequence", AudioScope = DialogueHeaderAudioScopeOptions.StoryEvent,
                EnableRecording = false, Logging = false, DisableSkipConfirmation = true,
            },
        };

    /// <summary>
    /// Case is ignored, so "storypreset" finds the story bundle; an unknown name gives null.
    /// </summary>
    public static DialogueHeaderPreset? GetDefaultHeaderByPreset(string name) => DefaultHeaders.GetValueOrDefault(name);
}
