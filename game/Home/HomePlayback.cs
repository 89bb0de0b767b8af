using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>CHECK_HAS_DONE_SUMMON_TUTORIAL JumpIfComplete=Node</c>: jumps to the node when the player has a second character or a second postcard.</summary>
public sealed class SummonTutorialCheckCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "CHECK_HAS_DONE_SUMMON_TUTORIAL";

    public override string CommandName => COMMAND_NAME;
}

public sealed class HomePlaybackController : TutorialScreenPlayback<SummonTutorialCheckCommandKey>
{
    [Inject] private OwnedThings owned = null!;

    protected override IPlaybackCommandHandler CreateHandler(SummonTutorialCheckCommandKey key) => new SummonTutorialCheckHandler(key, this, owned);
}

public sealed class SummonTutorialCheckHandler(
    SummonTutorialCheckCommandKey key, HomePlaybackController playback, OwnedThings owned) : TutorialScreenHandler(key, playback)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if ((owned.Monsters.Count > 1 || owned.PostCards.Count > 1) && command.ValueForKey(JumpIfComplete) is { Length: > 0 } node)
            Presenter.Jump(node);
        return true;
    }
}
