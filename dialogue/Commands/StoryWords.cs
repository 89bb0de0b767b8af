using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// Finds commands that nobody knows, and names that stand in no table. A story passes over them without a sound, so whoever writes one is told before.
/// </summary>
public sealed class StoryWords(IEnumerable<StoryCommandKeyBase> keys, TemplateLibrary templates, IPopupFactory popups)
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

    private static readonly string[] places = [.. Enum.GetNames<DialoguePositionSlot>(), "closeup", "hide"];
    private static readonly string[] expressions = [.. ActorExpression.All.Select(static x => x.Name[2..^5])];

    private readonly HashSet<string> words =
        new(keys.SelectMany(x => ((x as IStoryCommandAlias)?.Aliases ?? []).Append(x.CommandName)), StringComparer.OrdinalIgnoreCase);

    public IEnumerable<StoryMistake> FindMistakes(StoryEventScriptHeaders story, StoryPresets presets) =>
        story.Project is { } program ? InCommands(program, new(story, presets, templates, popups)).Concat(InLines(program)).OrderBy(static x => x.Row) : [];

    private IEnumerable<StoryMistake> InCommands(StoryProgram program, KnownNames names)
    {
        // "ACTOR Doll AS=Wes" makes a name of the story's own.
        var own = new HashSet<string?>();
        foreach (var (step, command) in CommandsOf(program))
        {
            if (command.ContainsKey(CommonCommandKeys.AS))
                own.Add(command.ValueAt(0));
            if (!words.Contains(command.KeyName))
                yield return Mistake($"begins with no command{NearMiss.Hint(command.KeyName, words)}");
            foreach (var (name, known) in NamesIn(command, names))
            {
                if (name is { Length: > 0 } && name[0] != '@' && !name.Contains('{') && !own.Contains(name) && !known.Contains(name))
                    yield return Mistake($"names '{name}', which nobody knows{NearMiss.Hint(name, known)}");
            }

            StoryMistake Mistake(string what) => new(program.Name + StoryProgram.FileEnding, step.Row, $"'{step.Text}' {what}");
        }
    }

    /// <summary>A text of another language may stand in for a whole command, a value for any word of it: those are read when they are run.</summary>
    private static IEnumerable<(RunCommandStep Step, DialogueCommand Command)> CommandsOf(StoryProgram program)
    {
        foreach (var step in program.Nodes.SelectMany(static x => x.Steps).OfType<RunCommandStep>())
        {
            if (step.Text[0] is not ('#' or '{') && DialogueUtility.TryCreateCommand(step.Text, out var command))
                yield return (step, command);
        }
    }

    private static IEnumerable<StoryMistake> InLines(StoryProgram program) =>
        from line in program.Lines.Values
        from mark in StoryMarkup.Parse(line.Text).Attributes
        from name in UnknownExpressions(mark.Find(Expression))
        select new StoryMistake(program.Name + StoryProgram.FileEnding, line.Row, $"no face knows the expression '{name}'{NearMiss.Hint(name, expressions)}");

    private static IEnumerable<(string? Name, IEnumerable<string> Known)> NamesIn(DialogueCommand command, KnownNames names)
    {
        var presets = names.Presets;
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
            if (NameBehind(ScreenCommandKey.SCREEN_COMMAND_SHAKE_PARAMETER) is { } shake && names.Shakes is { } shakes)
                yield return (shake, shakes);
        }
        if (command.EqualsAliasName(ScreenCommandKey.CAMERA_SELECT))
            yield return (command.FindFirstValue(static x => !x.HasKey), names.Cameras);
        if (command.EqualsAliasName(TextCommandKey.COMMAND_NAME) && command.ValueForKey(TextCommandKey.TEXT_STYLE_OPTION_NAME) is { } style && names.TextStyles is { } styles)
            yield return (style, styles);
        if (command.EqualsAliasName(ActorCommandKey.COMMAND_NAME) || command.EqualsAliasName(SceneObjectCommandKey.COMMAND_NAME))
            yield return (DialogueUtility.FindUnknownSlot(command.ValueForKey(ActorCommandKey.POSITION_COMMAND_NAME)), places);
        if (command.EqualsAliasName(ActorCommandKey.MOVE_COMMAND_NAME))
            yield return (DialogueUtility.FindUnknownSlot(command.Args.Skip(1).FirstOrDefault(static x => !x.EqualsKV(ActorCommandKey.OFFSCREEN_NAME)).Value), places);

        string? NameBehind(string word) =>
            ScreenCommandLoader.ValueAfter(command, word) is { } name && !CommandArgs.TryParseFloat(name, out _) && !name.Equals(CommonCommandKeys.CLEAR, StringComparison.OrdinalIgnoreCase) ? name : null;
    }

    /// <summary>Of `surprised:0.6:smile`; the numbers are seconds.</summary>
    private static IEnumerable<string> UnknownExpressions(string? list) =>
        ActorCommandHandler.ToList(list).Where(static x => !x.Contains('{') && !CommandArgs.TryParseFloat(x, out _) && ActorExpression.Find(x) < 0);

    /// <summary>What the story can name besides the tables: its own cameras, and what the templates hold in which it plays. A screen that connects it by itself is asked nothing.</summary>
    private sealed class KnownNames(StoryEventScriptHeaders story, StoryPresets presets, TemplateLibrary templates, IPopupFactory popups)
    {
        public StoryPresets Presets => presets;

        public HashSet<string> Cameras => field ??= CommandsOf(story.Project!)
            .Where(static x => x.Command.EqualsAliasName(ScreenCommandKey.CAMERA) || x.Command.EqualsAliasName(ScreenCommandKey.CAMERA_COPY))
            .Select(static x => x.Command.FindFirstValue(static y => !y.HasKey)).OfType<string>().Append(CommonCommandKeys.Default).ToHashSet();

        public HashSet<string>? Shakes => field ??= Find<DialogueScene>(story.HeaderSceneName)?.ShakeNames.ToHashSet(StringComparer.OrdinalIgnoreCase);

        public HashSet<string>? TextStyles => field ??=
            Find<DialogueScriptPlaybackLineView>(AddressOf(story.HeaderPopupName))?.ThemeNames.Concat(presets.TextStyles?.Keys.AsEnumerable() ?? []).ToHashSet(StringComparer.OrdinalIgnoreCase);

        private string? AddressOf(string? popup) => popup is not null && popups.TryGetPopupSettingByRoute(popup, out var setting) ? setting!.Address : popup;

        private T? Find<T>(string? template) where T : Component => template is not null && templates.Has(template) ? templates.Get(template).GetComponentInChildren<T>() : null;
    }
}
