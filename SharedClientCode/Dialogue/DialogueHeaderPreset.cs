using System.Reflection;

namespace Duskmere;

public enum DialogueHeaderAudioScopeOptions
{
    None = 0,
    StoryEvent = 1,
}

/// <summary>A bundle of story headers by name. A header that the story sets itself always wins.</summary>
public sealed class DialogueHeaderPreset
{
    private static readonly PropertyInfo[] headers = typeof(DialogueHeaderPreset).GetProperties();

    /// <summary>Who builds the story, the popup it runs in, and its stage.</summary>
    public string? Presenter { get; set; }
    public string? Popup { get; set; }
    public string? Scene { get; set; }
    public bool? EnableRecording { get; set; }
    public bool? Logging { get; set; }
    public bool? DontDestroyOnComplete { get; set; }
    public bool? DisableInput { get; set; }
    public bool? DisableResourcesLoading { get; set; }
    public bool? DisableScriptStart { get; set; }
    public bool? DisableScriptEnd { get; set; }
    public bool? DisableAutoplay { get; set; }
    public bool? DisableFastForward { get; set; }
    public bool? DisableSkip { get; set; }
    public bool? DisableSkipConfirmation { get; set; }
    public bool? UseExistingPresenter { get; set; }
    public bool? StartScriptWhileResourcesLoading { get; set; }
    public bool? UseScriptText { get; set; }
    public bool? ShowAssetLoading { get; set; }
    public DialogueHeaderAudioScopeOptions? AudioScope { get; set; }

    /// <summary>Whatever is set, by the name of its header.</summary>
    public IEnumerable<(string Header, object Value)> GatherProperties()
    {
        foreach (var header in headers)
        {
            if (header.GetValue(this) is { } value)
                yield return (header.Name, value);
        }
    }
}

/// <summary>Headers that a story sets for itself and no preset carries.</summary>
public static class StoryEventHeaderKeys
{
    public const string AutoAdvance = nameof(AutoAdvance);
    public const string OnComplete = nameof(OnComplete);
    public const string UseExistingPopup = nameof(UseExistingPopup);
    public const string TextBox = nameof(TextBox);
    public const string Localization = nameof(Localization);
    public const string VoicesPath = nameof(VoicesPath);
    public const string VoicesExtension = nameof(VoicesExtension);
    public const string RenderBackgroundVFX = nameof(RenderBackgroundVFX);
}
