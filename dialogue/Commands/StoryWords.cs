using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Finds commands that nobody knows, and names that stand in no table. A story passes over them without a sound, so whoever writes one is told before.
/// </summary>
public sealed class StoryWords(IEnumerable<StoryCommandKeyBase> keys)
{
    /// <summary>Commands whose first plain word is a name out of a table.</summary>
    private static readonly Dictionary<string, Func<StoryPresets, IEnumerable<string>?>> tables = new(StringComparer.OrdinalIgnoreCase)
    {
        [ActorCommandKey.COMMAND_NAME] = x => x.Actors?.Keys,
        [BackgroundCommandKey.COMMAND_NAME] = x => x.Backgrounds?.Keys,
        [BGMCommandKey.COMMAND_NAME] = x => x.BGM?.Keys,
        [SFXCommandKey.COMMAND_NAME] = x => x.SFX?.Keys,
    };

    /// <summary>These stand where a name could.</summary>
    private static readonly string[] notNames = [CommonCommandKeys.Current, SFXCommandKey.LOOP, SFXCommandKey.STOP];

    private readonly HashSet<string> words =
        new(keys.SelectMany(x => ((x as IStoryCommandAlias)?.Aliases ?? []).Append(x.CommandName)), StringComparer.OrdinalIgnoreCase);

    public IEnumerable<StoryMistake> FindMistakes(StoryProgram program, StoryPresets presets)
    {
        // "ACTOR Doll AS=Wes" makes a name of the story's own.
        var own = new HashSet<string?>();
        foreach (var step in program.Nodes.SelectMany(x => x.Steps).OfType<RunCommandStep>())
        {
            // A text of another language may stand in for the whole command, a value for any word of it.
            if (step.Text[0] is '#' or '{' || !DialogueUtility.TryCreateCommand(step.Text, out var command))
                continue;
            if (command.ContainsKey(CommonCommandKeys.AS))
                own.Add(command.ValueAt(0));
            if (!words.Contains(command.KeyName))
                yield return Mistake($"begins with no command{NearMiss.Hint(command.KeyName, words)}");
            else if (tables.TryGetValue(command.KeyName, out var table) && NameIn(command) is { } name && !own.Contains(name) && table(presets)?.Contains(name) != true)
                yield return Mistake($"names '{name}', which nobody knows{NearMiss.Hint(name, table(presets) ?? [])}");

            StoryMistake Mistake(string what) => new(program.Name + StoryProgram.FileEnding, step.Row, $"'{step.Text}' {what}");
        }
    }

    private static string? NameIn(DialogueCommand command)
    {
        var name = command.ValueForKey(CommonCommandKeys.AS) ?? command.FindFirstValue(x => !x.HasKey && !Array.Exists(notNames, x.EqualsValue));
        return string.IsNullOrEmpty(name) || name[0] == '@' || name.Contains('{') ? null : name;
    }
}
