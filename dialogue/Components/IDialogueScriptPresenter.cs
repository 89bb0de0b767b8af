using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>What a load of a story's assets may leave out and show.</summary>
public sealed class LoadStoryEventResourcesContext
{
    public bool SkipWhenDisabled { get; set; }
    public bool ShowLoadingIndicator { get; set; }
}

/// <summary>Plays one story, and others that are queued behind it.</summary>
public interface IDialogueScriptPresenter
{
    StoryEventHeaderBase? Headers { get; }
    SceneObject SceneObject { get; }

    /// <summary>Under which the service keeps it.</summary>
    string PresenterKeyName { get; set; }
    DialoguePresenterRunner DialogueRunner { get; }
    IAssetScope? AssetScope { get; }

    /// <summary>Makes the screen that the service's builder asks for.</summary>
    Task OnBuildAsync(object storyEventBuilder);
    Task LoadResourcesAsync(LoadStoryEventResourcesContext context);
    void StartScript();
    void ConnectPlaybacks(IVisualBase view);
    void ConnectPlaybacks(SceneObject? sceneObject);
    void DisconnectPlaybacks(SceneObject? sceneObject);
    bool ConnectPlayback(IDialoguePlaybackBase playback);
    bool DisconnectPlayback(IDialoguePlaybackBase playback);
    bool CanStart { get; }
    string? CurrentNodeName { get; }

    /// <summary>Completes when the story is over, or gone.</summary>
    /// <returns>Whether it was over.</returns>
    Task<bool> WaitForExitAsync();

    /// <summary>Objects are destroyed and views closed with the story.</summary>
    void AddAsDependant(object dependant);
    void InitializeHeaders(StoryEventHeaderBase headers);
    void AcquireResources(StoryEventResources resources);
    T AddPlaybackComponent<T>() where T : Component, IDialoguePlaybackBase, new();
    void OnPlaybacksConnected();
    void EnqueueScript(StoryEventHeaderBase headers);

    /// <summary>Runs before the story is over, the smallest priority first.</summary>
    void AddBeforeScriptComplete(int priority, Func<Task> callback);
    void OnBeginPlaybackConnect();

    /// <summary>Logs if the story's header has "Logging" switched on, or if <paramref name="forceLog"/> is set.</summary>
    void Log(string message, bool forceLog = false);
    void LogError(string message);
    void LogWarning(string message);
    void Log(string tag, string message, bool forceLog = false);
    void LogError(string tag, string message);
    void LogWarning(string tag, string message);

    /// <summary>Something of the service's that ends with the presenter.</summary>
    IDisposable? ActiveDisposable { get; set; }
    IStoryEventService StoryEventService { get; }
    IPopupFactory PopupFactory { get; }
}

/// <summary>Leads from an object of a story to its presenter.</summary>
public sealed class DependsOnDialogueScriptPresenter : Component
{
    public IDialogueScriptPresenter? Presenter { get; set; }
}
