/*
 * Lets a tutorial story pass over a lesson that the player no longer needs. For each of the three
 * commands there is a key that carries its name, a controller that makes the handler, and a
 * handler whose RunCommand looks at the game's state. The summon check decides at once from what
 * is owned. The arena and camp checks give Ask two functions instead: one that tells whether the
 * screen's model is ready, and one that then picks the key to jump by, or null.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>CHECK_HAS_DONE_SUMMON_TUTORIAL JumpIfComplete=Node</c>: whoever has company already, or a second postcard, goes on there.</summary>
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

public sealed class SummonTutorialCheckHandler(SummonTutorialCheckCommandKey key, HomePlaybackController playback, OwnedThings owned) : TutorialScreenHandler(key, playback)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        // One monster and one postcard are not enough: 1 and 1 go on with the lesson, 2 and 0 or 0
        // and 2 jump. Without a node behind JumpIfComplete the story simply goes on.
        if ((owned.Monsters.Count > 1 || owned.PostCards.Count > 1) && command.ValueForKey(JumpIfComplete) is { Length: > 0 } node)
            Presenter.Jump(node);
        return true;
    }
}

/// <summary><c>CHECK_HAS_DONE_ARENA_TUTORIAL JumpIfComplete=Node</c>: whoever has no try left goes on there.</summary>
public sealed class ArenaTutorialCheckCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "CHECK_HAS_DONE_ARENA_TUTORIAL";

    public override string CommandName => COMMAND_NAME;
}

[Requires(typeof(ArenaView))]
public sealed class ArenaPlaybackController : TutorialScreenPlayback<ArenaTutorialCheckCommandKey>
{
    protected override IPlaybackCommandHandler CreateHandler(ArenaTutorialCheckCommandKey key) => new ArenaTutorialCheckHandler(key, GetComponent<ArenaView>()!);
}

public sealed class ArenaTutorialCheckHandler(ArenaTutorialCheckCommandKey key, ArenaView arenaView) : TutorialScreenHandler(key, arenaView)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        var model = arenaView.ViewModel;
        // The first function also guards the second, which reads ArenaCurrency without a null
        // check. An amount of 0 gives the jump key, 1 gives null.
        routine = Ask(command, () => model is { CooldownActive: false, ArenaCurrency: not null }, () => model.ArenaCurrency!.Amount < 1 ? JumpIfComplete : null);
        return true;
    }
}

/// <summary><c>CHECK_HAS_DONE_CAMP_TUTORIAL JumpIfComplete=Node</c>: whoever has no ticket to use goes on there.</summary>
public sealed class CampusCampTutorialCheckCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "CHECK_HAS_DONE_CAMP_TUTORIAL";

    public override string CommandName => COMMAND_NAME;
}

[Requires(typeof(CampusCampView))]
public sealed class CampusCampPlaybackController : TutorialScreenPlayback<CampusCampTutorialCheckCommandKey>
{
    protected override IPlaybackCommandHandler CreateHandler(CampusCampTutorialCheckCommandKey key) => new CampusCampTutorialCheckHandler(key, GetComponent<CampusCampView>()!);
}

public sealed class CampusCampTutorialCheckHandler(CampusCampTutorialCheckCommandKey key, CampusCampView campusCampView) : TutorialScreenHandler(key, campusCampView)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        var model = campusCampView.ViewModel;
        // Either count at zero is enough for the jump: 3 usable tickets with no two-hour ticket in
        // the inventory still leave the lesson out.
        routine = Ask(command, () => model.IsInitialized, () => model.UsableTickets < 1 || model.TwoHourTicket.TicketsInInventory < 1 ? JumpIfComplete : null);
        return true;
    }
}
