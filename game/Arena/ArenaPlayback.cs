/*
 * Lets a tutorial script branch on whether the player has arena tries left. The controller gives
 * the handler the ArenaView beside it, and the handler reads the tries from that view's model.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>CHECK_HAS_DONE_ARENA_TUTORIAL JumpIfComplete=Node</c>: jumps when the player has no try left.</summary>
public sealed class ArenaTutorialCheckCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "CHECK_HAS_DONE_ARENA_TUTORIAL";

    public override string CommandName => COMMAND_NAME;
}

[Requires(typeof(ArenaView))]
public sealed class ArenaPlaybackController : TutorialScreenPlayback<ArenaTutorialCheckCommandKey>
{
    protected override IPlaybackCommandHandler CreateHandler(ArenaTutorialCheckCommandKey key) =>
        new ArenaTutorialCheckHandler(key, GetComponent<ArenaView>()!);
}

public sealed class ArenaTutorialCheckHandler(ArenaTutorialCheckCommandKey key, ArenaView arenaView) : TutorialScreenHandler(key, arenaView)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        var model = arenaView.ViewModel;
        // The first function holds only when no cooldown runs and the tries are known, which the
        // second relies on when it reads Amount. An Amount of 0 yields JumpIfComplete; 1 yields
        // null.
        routine = Ask(command, () => model is { CooldownActive: false, ArenaCurrency: not null },
            () => model.ArenaCurrency!.Amount < 1 ? JumpIfComplete : null);
        return true;
    }
}
