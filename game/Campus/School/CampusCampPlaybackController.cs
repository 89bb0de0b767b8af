using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>CHECK_HAS_DONE_CAMP_TUTORIAL JumpIfComplete=Node</c> jumps to the node if the player has no ticket to use.</summary>
public sealed class CampusCampTutorialCheckCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "CHECK_HAS_DONE_CAMP_TUTORIAL";

    public override string CommandName => COMMAND_NAME;
}

[Requires(typeof(CampusCampView))]
public sealed class CampusCampPlaybackController : TutorialScreenPlayback<CampusCampTutorialCheckCommandKey>
{
    protected override IPlaybackCommandHandler CreateHandler(CampusCampTutorialCheckCommandKey key) =>
        new CampusCampTutorialCheckHandler(key, GetComponent<CampusCampView>()!);
}

public sealed class CampusCampTutorialCheckHandler(
    CampusCampTutorialCheckCommandKey key, CampusCampView campusCampView) : TutorialScreenHandler(key, campusCampView)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        var model = campusCampView.ViewModel;
        routine = Ask(command, () => model.IsInitialized, () => model.UsableTickets < 1 || model.TwoHourTicket.TicketsInInventory < 1 ? JumpIfComplete : null);
        return true;
    }
}
