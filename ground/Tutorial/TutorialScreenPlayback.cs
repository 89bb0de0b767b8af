using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The part of a screen that is there for tutorials alone: it performs a command for as long as the screen lasts.</summary>
public abstract class TutorialScreenPlayback<KeyT> : DialoguePlaybackBase, IDialogueTutorialPlaybackBase where KeyT : StoryCommandKeyBase
{
    private IPlaybackCommandHandler? handler;

    protected abstract IPlaybackCommandHandler CreateHandler(KeyT key);

    protected override void OnInitialized()
    {
        base.OnInitialized();
        Presenter!.AddCommandHandler(handler = CreateHandler(Presenter.CreateCommandKey<KeyT>()));
    }

    /// <summary>The next screen of this kind has a handler of its own.</summary>
    protected override void OnDisconnected()
    {
        base.OnDisconnected();
        if (handler is not null)
            Presenter!.RemoveCommandHandler(handler);
        handler = null;
    }
}

/// <summary>Tells a script how things stand on a screen: it goes on at the node that belongs to the answer, or with its next line.</summary>
public abstract class TutorialScreenHandler(IStoryCommandKey key, Component screen) : PlaybackCommandHandlerBase(key)
{
    protected const string JumpIfComplete = nameof(JumpIfComplete);
    protected const string JumpOnError = nameof(JumpOnError);

    /// <summary>Waits until the screen is so far. Who leaves it meanwhile isn't held up.</summary>
    protected Routine WaitFor(Func<bool> isSoFar, Action? then = null)
    {
        return Presenter.StartRoutine(Steps());

        IEnumerator Steps()
        {
            while (screen != null && !isSoFar())
                yield return null;
            if (screen != null)
                then?.Invoke();
        }
    }

    /// <param name="findWord">The argument that holds the node; none goes on.</param>
    protected Routine Ask(DialogueCommand command, Func<bool> isKnown, Func<string?> findWord) => WaitFor(isKnown, () =>
    {
        if (findWord() is { } word && command.ValueForKey(word) is { Length: > 0 } node)
            Presenter.Jump(node);
    });
}
