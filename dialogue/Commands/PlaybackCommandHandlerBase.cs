using Brindle;
using Nightlore.Engine;

namespace Nightlore;

public abstract class PlaybackCommandHandlerBase(IStoryCommandKey key) : IPlaybackCommandHandler
{
    private PlaybackCommandDispatcher? dispatcher;

    public virtual IStoryCommandKey Key { get; } = key;

    protected PlaybackCommandDispatcher Dispatcher
    {
        get => dispatcher ?? throw new InvalidOperationException($"{GetType().Name} isn't started yet: add it to a presenter before use.");
        set => dispatcher = value;
    }

    protected DialogueScriptPresenterBase Presenter => Dispatcher.Presenter;
    protected StoryEventResources Resources => Presenter.Resources;

    /// <summary>Never cancels; for steps that others can interrupt.</summary>
    protected RoutineCancellationToken InterruptToken => default;

    public virtual void Start(PlaybackCommandDispatcher dispatcher)
    {
        this.dispatcher = dispatcher;
        OnStart();
    }

    public virtual void Stop() { }

    public virtual void OnStart() { }

    public abstract bool RunCommand(DialogueCommand command, out Routine? routine);

    protected void Log(string message, bool forceLog = false) => Presenter.Log(message, forceLog);
    protected void Log(string tag, string message, bool forceLog = false) => Presenter.Log(tag, message, forceLog);
    protected void LogWarning(string message) => Presenter.LogWarning(message);
    protected void LogWarning(string tag, string message) => Presenter.LogWarning(tag, message);
    protected void LogError(string message) => Presenter.LogError(message);
    protected void LogError(string tag, string message) => Presenter.LogError(tag, message);
}
