using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Performs one command, for one story.</summary>
public interface IPlaybackCommandHandler
{
    IStoryCommandKey Key { get; }
    void Start(PlaybackCommandDispatcher dispatcher);
    void Stop();
    void OnStart();

    /// <summary>
    /// Returns true when it took the command; then the story waits for the routine, if there is one. A handler that declines starts none.
    /// </summary>
    bool RunCommand(DialogueCommand command, out Routine? routine);
}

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

/// <summary>What a callback learns of its command, and what it answers.</summary>
public interface IRunDialogueCommandContext
{
    IStoryCommandKey Key { get; set; }
    DialogueCommand Command { get; set; }
    DialogueScriptPresenterBase Presenter { get; set; }
    Routine? Routine { get; set; }

    /// <summary>Set it to take the command.</summary>
    bool Success { get; set; }
}

public sealed class RunDialogueCommandContext(IStoryCommandKey key, DialogueCommand command, DialogueScriptPresenterBase presenter) : IRunDialogueCommandContext
{
    public IStoryCommandKey Key { get; set; } = key;
    public DialogueCommand Command { get; set; } = command;
    public DialogueScriptPresenterBase Presenter { get; set; } = presenter;
    public Routine? Routine { get; set; }
    public bool Success { get; set; }
}

/// <summary>A handler that is one function.</summary>
public sealed class PlaybackCommandHandlerAction(IStoryCommandKey key, Action<IRunDialogueCommandContext> action) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        // A story that is being left may still speak to a screen that has gone.
        if (action.Target is EngineObject { IsDestroyed: true })
        {
            routine = null;
            return true;
        }
        var context = new RunDialogueCommandContext(Key, command, Presenter);
        action(context);
        routine = context.Routine;
        return context.Success;
    }
}
