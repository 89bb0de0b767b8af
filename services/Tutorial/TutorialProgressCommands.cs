using Duskmere;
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

public sealed class TutorialSaveCommandHandler(SaveCommandKey key, AccountVariables variables) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = command.EqualsAliasName(SaveCommandKey.SAVE_CAMPUS) ? Save<CampusExtraTutorialStatus>(ClientVariable.CampusExtraTutorialStatus, command.ValueAt(0))
            : command.EqualsAliasName(SaveCommandKey.SAVE_TRAINING) ? Save<TrainingExtraTutorialStatus>(ClientVariable.TrainingExtraTutorialStatus, command.ValueAt(0))
            : Save<TutorialStatus>(ClientVariable.TutorialStatus, command.ValueAt(0));
        return true;
    }

    /// <summary>The story waits for the server's answer, good or bad, since the next chapter is found by the saved step.</summary>
    private Routine? Save<T>(ClientVariable variable, string? text) where T : struct, Enum
    {
        if (!Enum.TryParse<T>(text, out var status))
            throw new FormatException($"Invalid Tutorial Status: {text}");
        var current = Enum.TryParse<T>(variables.Get(variable, "0"), out var known) ? known : default;
        if (Number(status) < Number(current))
        {
            LogWarning("TutorialSaveCommand", $"Skipped Save. Current save tutorial status [{current}], is higher than new status [{status}]");
            return null;
        }
        return Presenter.StartRoutine(WaitFor(variables.SetAsync(variable, $"{Number(status)}")));
    }

    private static System.Collections.IEnumerator WaitFor(Task task)
    {
        yield return task;
    }

    private static int Number<T>(T status) where T : struct, Enum => Convert.ToInt32(status);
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
