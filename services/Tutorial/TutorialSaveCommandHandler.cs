/*
 * Saves a tutorial step named by a script command as an account variable. RunCommand picks the
 * variable and its enum by the command's alias; Save parses the first argument, compares it with
 * the stored step and writes it unless it is lower. The routine handed out ends after the write,
 * and null leaves nothing to wait for.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class TutorialSaveCommandHandler(SaveCommandKey key, AccountVariables variables) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = command.EqualsAliasName(SaveCommandKey.SAVE_CAMPUS)
            ? Save<CampusExtraTutorialStatus>(ClientVariable.CampusExtraTutorialStatus, command.ValueAt(0))
            : command.EqualsAliasName(SaveCommandKey.SAVE_TRAINING)
            ? Save<TrainingExtraTutorialStatus>(ClientVariable.TrainingExtraTutorialStatus, command.ValueAt(0))
            : Save<TutorialStatus>(ClientVariable.TutorialStatus, command.ValueAt(0));
        return true;
    }

    /// <summary>The story waits for the server's answer, good or bad, since the next chapter is found by the saved step.</summary>
    private Routine? Save<T>(ClientVariable variable, string? text) where T : struct, Enum
    {
        if (!Enum.TryParse<T>(text, out var status))
            throw new FormatException($"Invalid Tutorial Status: {text}");
        // Stored text that can't be parsed counts as 0, so it never blocks a step from 0 up.
        var current = Enum.TryParse<T>(variables.Get(variable, "0"), out var known) ? known : default;
        // With 3 stored, 2 is skipped, while 3 and 4 are sent.
        if (Number(status) < Number(current))
        {
            LogWarning("TutorialSaveCommand", $"Skipped Save. Current save tutorial status [{current}], is higher than new status [{status}]");
            return null;
        }
        // Stores the number, not the name; TryParse above reads both.
        return Presenter.StartRoutine(WaitFor(variables.SetAsync(variable, $"{Number(status)}")));
    }

    private static System.Collections.IEnumerator WaitFor(Task task)
    {
        yield return task;
    }

    private static int Number<T>(T status) where T : struct, Enum => Convert.ToInt32(status);
}
