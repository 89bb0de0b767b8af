using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a feature asks of one start of a story: which of its screens take part.</summary>
public sealed class StoryEventBuilder(StoryEventService service, string storyEventName, StoryType storyType)
{
    private readonly Dictionary<string, object> customData = [];

    public string StoryEventName { get; } = storyEventName;
    public StoryType StoryType { get; } = storyType;
    /// <summary>Where to begin, if not at the beginning.</summary>
    public string? StartNode { get; private set; }
    public StoryPlace? Place { get; private set; }
    public bool KeepsPlace { get; private set; }
    public bool ForgetsPlaceAtEnd { get; private set; }
    public List<IDialoguePlaybackBase> Playbacks { get; } = [];
    public List<IVisualBase> Views { get; } = [];
    public List<SceneObject> SceneObjects { get; } = [];
    public LoadingErrorPromptType LoadingErrorPrompt { get; private set; } = LoadingErrorPromptType.ConfirmRetryOrClose;

    /// <summary>The screen that is on top when the story is built takes part, too.</summary>
    public bool ConnectsToCurrentView { get; private set; }

    /// <summary>The screen with this view model takes part.</summary>
    public object? ViewModel { get; private set; }

    public StoryEventBuilder UsePromptForLoadingError(LoadingErrorPromptType prompt)
    {
        LoadingErrorPrompt = prompt;
        return this;
    }

    public StoryEventBuilder From(string? node)
    {
        StartNode = node;
        return this;
    }

    public StoryEventBuilder From(StoryPlace place)
    {
        Place = place;
        return this;
    }

    /// <summary>Saves the player's place, so that the story can go on there the next time.</summary>
    /// <param name="forgetsAtEnd">Deletes the saved place when the story ends. Otherwise the caller does, once the rewards are given.</param>
    public StoryEventBuilder KeepPlace(bool forgetsAtEnd = true)
    {
        (KeepsPlace, ForgetsPlaceAtEnd) = (true, forgetsAtEnd);
        return this;
    }

    public StoryEventBuilder AddCustomData(string key, object value)
    {
        customData[key] = value;
        return this;
    }

    public object? GetCustomData(string key) => customData.GetValueOrDefault(key);

    public StoryEventBuilder ConnectPlayback(IDialoguePlaybackBase playback)
    {
        Playbacks.Add(playback);
        return this;
    }

    public StoryEventBuilder ConnectPlaybacks(IVisualBase view)
    {
        Views.Add(view);
        return this;
    }

    public StoryEventBuilder ConnectPlaybacks(SceneObject item)
    {
        SceneObjects.Add(item);
        return this;
    }

    public StoryEventBuilder ConnectCurrentView()
    {
        ConnectsToCurrentView = true;
        return this;
    }

    public StoryEventBuilder ConnectToViewModel(object viewModel)
    {
        ViewModel = viewModel;
        return this;
    }

    public Task<IDialogueScriptPresenter?> StartStoryAsync() => service.StartStoryAsync(this);

    public void Apply(StoryEventResources resources) { }
}
