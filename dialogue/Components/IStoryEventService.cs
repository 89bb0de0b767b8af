using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public enum StoryType
{
    /// <summary>A chapter written as a script.</summary>
    StoryEvent = 0,

    /// <summary>A chapter in the form of a sequence of pictures.</summary>
    Manga = 1,
}

/// <summary>Starts stories by their names, such as "LateArrival".</summary>
public interface IStoryEventService
{
    /// <summary>Starts it without waiting for its end.</summary>
    void StartStory(string storyPath, StoryType storyType = StoryType.StoryEvent);

    /// <summary>
    /// Who plays it, to wait for its end with <see cref="IDialogueScriptPresenter.WaitForExitAsync"/>; none when it can't be played, or plays already.
    /// </summary>
    Task<IDialogueScriptPresenter?> StartStoryAsync(string storyName, StoryType storyType = StoryType.StoryEvent);

    /// <summary>The audio scope of the story. Each reading lifts it above all others.</summary>
    IAudioScope CurrentAudioScope { get; }

    /// <summary>The game's one key of this type.</summary>
    T CreateCommandKey<T>() where T : StoryCommandKeyBase;
    void RegisterForAudioScope(SceneObject item, DialogueHeaderAudioScopeOptions? option);
    Task<bool> PreloadAllResources(StoryEventResources resources, StoryEventHeaderBase headers);
    void InitializeVoicesLocation(StoryEventResources? resources, StoryEventHeaderBase? headers);
    Task<bool> TryPreloadLocalizationAsync(StoryEventResources resources, StoryEventHeaderBase headers);
    Task<bool> PreloadAssets(StoryEventResources resources, StoryEventHeaderBase headers);
    void ShowLoadingIndicator();
    void StopLoadingIndicator();
}
