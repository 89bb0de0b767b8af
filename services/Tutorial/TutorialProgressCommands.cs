using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>SAVE TeamDone</c> saves the tutorial's step. The saved step never goes back.</summary>
public sealed class SaveCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "SAVE";
    public const string SAVE_CAMPUS = nameof(SAVE_CAMPUS);
    public const string SAVE_TRAINING = nameof(SAVE_TRAINING);

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [SAVE_CAMPUS, SAVE_TRAINING];
}

/// <summary><c>RELOGIN</c> after the last <c>SAVE</c> logs the player in again, which brings the day's presents and news.</summary>
public sealed class TutorialReloginCommandKey : StoryCommandKeyBase
{
    public override string CommandName => "RELOGIN";
}

/// <summary><c>HAS_GUILD JumpIfComplete=Node</c> goes on there for members of a house.</summary>
public sealed class GuildTutorialCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "HAS_GUILD";

    public override string CommandName => COMMAND_NAME;
}

public sealed class GuildTutorialCommandHandler(GuildTutorialCommandKey key, HouseMembership house) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (house.Guild is not null && command.ValueForKey("JumpIfComplete") is { Length: > 0 } node)
            Presenter.Jump(node);
        return true;
    }
}
