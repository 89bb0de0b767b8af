/*
 * Checks a program for fades to a covered screen that are followed too soon by another step. For
 * each node it walks the steps in order, keeping the last FADEIN and the seconds it still needs;
 * waits shorten that time, and the next step that counts either reports the fade or lets it go.
 */
namespace Nightlore;

/// <summary>Finds stories that go on before their screen is dark: readers would see the place change.</summary>
public static class ScreenFades
{
    /// <summary>
    /// Slack for rounding when waits are subtracted: three of 0.1 needn't bring 0.3 to exactly
    /// zero.
    /// </summary>
    private const float Enough = 0.001f;

    public static IEnumerable<StoryMistake> FindHurried(StoryProgram program)
    {
        foreach (var node in program.Nodes)
        {
            // Starts afresh for each node, so a fade that ends its node is not reported.
            var (fade, left) = ((RunCommandStep?)null, 0f);
            foreach (var step in node.Steps)
            {
                DialogueCommand command = default;
                var isCommand = step is RunCommandStep run && DialogueUtility.TryCreateCommand(run.Text, out command);
                // Music and sounds don't change the picture, so they leave the pending fade and
                // its time as they are.
                if (isCommand && (command.EqualsAliasName(BGMCommandKey.COMMAND_NAME) || command.EqualsAliasName(SFXCommandKey.COMMAND_NAME)))
                    continue;
                if (isCommand && command.EqualsAliasName(WaitCommandKey.COMMAND_NAME))
                {
                    // Several waits add up. After FADEIN TIME=2, one WAIT 1 leaves 1 second and
                    // the next step is reported; a second WAIT 1 leaves 0 and it isn't.
                    left -= command.ParseFloatAt(0, WaitCommandKey.UsualSeconds);
                    continue;
                }
                // A text or a choice waits for its reader.
                if (fade is not null && left > Enough && step is not (RunLineStep or ShowOptionsStep))
                    yield return new(program.Name + StoryProgram.FileEnding, fade.Row,
                        $"'{fade.Text}' isn't over when the story goes on; write a WAIT behind it that lasts as long");
                // Any step that gets here replaces the pending fade, so one fade is reported once
                // at most. The default of 1 second has to match the one playback uses for TIME.
                var isFade = isCommand && command.EqualsAliasName(ScreenCommandKey.COMMAND_NAME) && command.ContainsKV(ScreenCommandKey.SCREEN_FADE_IN);
                (fade, left) = isFade ? ((RunCommandStep)step, command.ParseFloatForKey(ScreenCommandKey.TIME, 1)) : (null, 0);
            }
        }
    }
}
