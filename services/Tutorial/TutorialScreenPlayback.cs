using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A screen's part for tutorials: it performs one command as long as the screen exists.</summary>
public abstract class TutorialScreenPlayback<KeyT> : DialoguePlaybackBase, IDialogueTutorialPlaybackBase where KeyT : StoryCommandKeyBase
{
    private IPlaybackCommandHandler? handler;

    protected abstract IPlaybackCommandHandler CreateHandler(KeyT key);

    protected override void OnInitialized()
    {
        base.OnInitialized();
        Presenter!.AddCommandHandler(handler = CreateHandler(Presenter.CreateCommandKey<KeyT>()));
    }

    /// <summary>Removes the handler: the next screen of this kind brings its own.</summary>
    protected override void OnDisconnected()
    {
        base.OnDisconnected();
        if (handler is not null)
            Presenter!.RemoveCommandHandler(handler);
        handler = null;
    }
}

/// <summary>Answers a script's question about a screen: the script goes on at the answer's node, or with its next line.</summary>
public abstract class TutorialScreenHandler(IStoryCommandKey key, Component screen) : PlaybackCommandHandlerBase(key)
{
    protected const string JumpIfComplete = nameof(JumpIfComplete);
    protected const string JumpOnError = nameof(JumpOnError);

    /// <summary>Waits for a condition, as long as the screen exists. A player who has gone home from it has left the chapter, too.</summary>
    protected Routine WaitFor(Func<bool> isSoFar, Action? then = null)
    {
        return Presenter.StartRoutine(Steps());

        IEnumerator Steps()
        {
            while (screen != null && !isSoFar())
                yield return null;
            if (screen != null)
                then?.Invoke();
            else if (Presenter is NLTutorialPresenter { IsLeft: true } tutorial)
                tutorial.Skip();
        }
    }

    /// <param name="findWord">Gives the name of the argument that holds the node; null for the next line.</param>
    protected Routine Ask(DialogueCommand command, Func<bool> isKnown, Func<string?> findWord) => WaitFor(isKnown, () =>
    {
        if (findWord() is { } word && command.ValueForKey(word) is { Length: > 0 } node)
            Presenter.Jump(node);
    });
}
