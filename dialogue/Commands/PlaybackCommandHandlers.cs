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
