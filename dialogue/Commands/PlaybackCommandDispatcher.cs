using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the handler of each command of one story, by the command's name and by the aliases of its key.</summary>
public sealed class PlaybackCommandDispatcher(DialogueScriptPresenterBase presenter, ILogger logger)
{
    private readonly CommandAliases aliases = new();
    private bool started;

    public DialogueScriptPresenterBase Presenter { get; } = presenter;

    /// <summary>By command name, each list in the order in which its handlers are tried.</summary>
    public Dictionary<string, List<IPlaybackCommandHandler>> CommandHandlers { get; set; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The node that a handler asked for; the runner goes there when the command has ended.</summary>
    public string? CommandWantsToJump { get; set; }

    public void AddCommandHandler(IPlaybackCommandHandler handler)
    {
        try
        {
            var name = handler.Key.CommandName;
            if (!CommandHandlers.TryGetValue(name, out var handlers))
                CommandHandlers.Add(name, handlers = []);
            handlers.Add(handler);
            aliases.Add(handler.Key);
            if (started)
                handler.Start(this);
        }
        catch (Exception)
        {
            logger.LogError(nameof(PlaybackCommandDispatcher),
                $"Failed to add command handler {handler.GetType().Name} {handler.Key?.CommandName} to the dispatcher {string.Join(',', handler.Key?.Aliases ?? [])}");
            throw;
        }
    }

    public void StartCommandDispatcher()
    {
        if (started)
            return;
        started = true;
        foreach (var handler in CommandHandlers.Values.SelectMany(x => x).ToArray())
            handler.Start(this);
    }

    public void StopCommandDispatchProcess() { }

    /// <param name="routines">What the story waits for, one after another; none when it can go on at once.</param>
    /// <returns>Whether a handler took the command.</returns>
    public bool RunCommand(string text, out List<Routine>? routines)
    {
        routines = null;
        if (!DialogueUtility.SplitCommand(DialogueUtility.LocalizeCommand(text, Presenter.ResourcesOrNone), out var word, out var args))
            return false;

        var isTaken = Handle(word!, word!, args!, ref routines);
        foreach (var name in aliases.CommandsBehind(word!))
            isTaken |= Handle(name, word!, args!, ref routines);
        return isTaken;
    }

    public bool TryGetCommandHandler(string name, out List<IPlaybackCommandHandler>? handlers) => CommandHandlers.TryGetValue(name, out handlers);

    public void RemoveCommandHandler(IPlaybackCommandHandler handler)
    {
        if (CommandHandlers.TryGetValue(handler.Key.CommandName, out var handlers))
            handlers.Remove(handler);
    }

    public void RemoveCommandHandler(string name)
    {
        if (!CommandHandlers.Remove(name, out var handlers))
            return;
        foreach (var handler in handlers)
            handler.Stop();
    }

    /// <summary>The first handler that takes the command is the only one to run it.</summary>
    private bool Handle(string name, string word, List<CommandArgs> args, ref List<Routine>? routines)
    {
        if (!CommandHandlers.TryGetValue(name, out var handlers))
            return false;

        var (isCatchingUp, isReturning) = (Presenter.DialogueRunner.IsCatchingUp, Presenter.DialogueRunner.IsReturning);
        // By place: a handler may add or remove others while it runs.
        for (var i = 0; i < handlers.Count; i++)
        {
            var command = new DialogueCommand(name, word, args);
            // Who goes back to a line has seen the screen before it.
            if ((isCatchingUp || isReturning && handlers[i].Key is ShowPopupCommandKey)
                && handlers[i].Key is StoryCommandKeyBase key && key.IsOverAtOnce(command))
            {
                return true;
            }
            var isTaken = handlers[i].RunCommand(command, out var routine);
            if (isTaken)
            {
                if (routine is not null)
                    (routines ??= []).Add(routine);
                return true;
            }
            if (routine is not null)
            {
                var label = name.Equals(word, StringComparison.OrdinalIgnoreCase) ? name : $"{name} of {word}";
                throw new InvalidOperationException(
                    $"Command {label} was not handled but we actually created a routine for it!? Don't create routines if we don't handle the command");
            }
        }
        return false;
    }
}
