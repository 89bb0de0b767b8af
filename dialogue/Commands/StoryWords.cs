using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Finds commands that nobody knows, and names that stand in no table. A story passes over them without a sound, so whoever writes one is told before.
/// </summary>
public sealed class StoryWords(IEnumerable<StoryCommandKeyBase> keys)
{
    private const string Expression = "e";

    /// <summary>Commands whose first plain word is a name out of a table.</summary>
    private static readonly Dictionary<string, Func<StoryPresets, IEnumerable<string>?>> tables = new(StringComparer.OrdinalIgnoreCase)
    {
        [ActorCommandKey.COMMAND_NAME] = x => x.Actors?.Keys,
        [BackgroundCommandKey.COMMAND_NAME] = x => x.Backgrounds?.Keys,
        [SceneObjectCommandKey.COMMAND_NAME] = x => x.FX?.Keys,
        [ImagePropCommandKey.COMMAND_NAME] = x => x.ImageProps?.Keys,
        [UILayerCommandKey.COMMAND_NAME] = x => x.UITemplates?.Keys,
        [BGMCommandKey.COMMAND_NAME] = x => x.BGM?.Keys,
        [SFXCommandKey.COMMAND_NAME] = x => x.SFX?.Keys,
    };

    /// <summary>These stand where a name could.</summary>
    private static readonly string[] notNames = [CommonCommandKeys.Current, CommonCommandKeys.CLEAR, SFXCommandKey.LOOP, SFXCommandKey.STOP, UILayerCommandKey.HIDE];

    private static readonly string[] expressions = [.. ActorExpression.All.Select(static x => x.Name[2..^5])];

    private readonly HashSet<string> words =
        new(keys.SelectMany(x => ((x as IStoryCommandAlias)?.Aliases ?? []).Append(x.CommandName)), StringComparer.OrdinalIgnoreCase);

    public IEnumerable<StoryMistake> FindMistakes(StoryProgram program, StoryPresets presets) =>
        InCommands(program, presets).Concat(InLines(program)).OrderBy(static x => x.Row);

    private IEnumerable<StoryMistake> InCommands(StoryProgram program, StoryPresets presets)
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
            foreach (var (name, known) in NamesIn(command, presets))
            {
                if (name is { Length: > 0 } && name[0] != '@' && !name.Contains('{') && !own.Contains(name) && !known.Contains(name))
                    yield return Mistake($"names '{name}', which nobody knows{NearMiss.Hint(name, known)}");
            }

            StoryMistake Mistake(string what) => new(program.Name + StoryProgram.FileEnding, step.Row, $"'{step.Text}' {what}");
        }
    }

    private static IEnumerable<StoryMistake> InLines(StoryProgram program) =>
        from line in program.Lines.Values
        from mark in StoryMarkup.Parse(line.Text).Attributes
        from name in UnknownExpressions(mark.Find(Expression))
        select new StoryMistake(program.Name + StoryProgram.FileEnding, line.Row, $"no face knows the expression '{name}'{NearMiss.Hint(name, expressions)}");

    private static IEnumerable<(string? Name, IEnumerable<string> Known)> NamesIn(DialogueCommand command, StoryPresets presets)
    {
        if (tables.TryGetValue(command.KeyName, out var table))
            yield return (command.ValueForKey(CommonCommandKeys.AS) ?? command.FindFirstValue(static x => !x.HasKey && !Array.Exists(notNames, x.EqualsValue)), table(presets) ?? []);
        if (command.EqualsAliasName(ActorCommandKey.COMMAND_NAME))
        {
            foreach (var name in UnknownExpressions(command.ValueForKey(ActorCommandKey.EXPRESSION_COMMAND_NAME)))
                yield return (name, expressions);
            foreach (var argument in command.Args.Where(static x => x.HasKey && !ActorCommandKey.IsWord(x.Key!)))
                yield return (argument.Key, ActorCommandKey.Words);
        }
        if (command.EqualsAliasName(OverlayTransitionCommandKey.COMMAND_NAME))
            yield return (OverlayTransitionCommandKey.TransitionName(command), presets.Transitions?.Keys.AsEnumerable() ?? []);
        if (command.EqualsAliasName(ScreenCommandKey.COMMAND_NAME))
        {
            yield return (NameBehind(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER), presets.ScreenMaterials?.Keys.AsEnumerable() ?? []);
            yield return (NameBehind(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER), presets.ScreenNoises?.Keys.AsEnumerable() ?? []);
        }

        string? NameBehind(string word) =>
            ScreenCommandLoader.ValueAfter(command, word) is { } name && !CommandArgs.TryParseFloat(name, out _) && !name.Equals(CommonCommandKeys.CLEAR, StringComparison.OrdinalIgnoreCase) ? name : null;
    }

    /// <summary>Of `surprised:0.6:smile`; the numbers are seconds.</summary>
    private static IEnumerable<string> UnknownExpressions(string? list) =>
        ActorCommandHandler.ToList(list).Where(static x => !x.Contains('{') && !CommandArgs.TryParseFloat(x, out _) && ActorExpression.Find(x) < 0);
}
