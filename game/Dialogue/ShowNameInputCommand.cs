/*
 * Runs the name question as a routine of the presenter and holds the story in place until the
 * question is answered.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>SHOW_NAME_INPUT</c> asks for the player's names, once in their life.</summary>
public sealed class ShowNameInputPopupCommandKey : StoryCommandKeyBase
{
    /// <summary>
    /// The presenter also compares a story's completion header with this text, so both uses change
    /// together.
    /// </summary>
    public const string COMMAND_NAME = "SHOW_NAME_INPUT";

    public override string CommandName => COMMAND_NAME;
}

public sealed class ShowNameInputPopupPlaybackCommandHandler(ShowNameInputPopupCommandKey key, NLStoryEventPresenter presenter) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = presenter.StartRoutine(AskRoutine());
        return true;
    }

    private IEnumerator AskRoutine()
    {
        presenter.BlockContinue(this);
        try
        {
            yield return presenter.AskForNamesAsync();
        }
        finally
        {
            // In a finally, so that a failed question doesn't leave the story blocked. The same
            // object must be passed as when blocking.
            presenter.UnBlockContinue(this);
        }
    }
}
