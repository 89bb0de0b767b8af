using System.Collections;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// <c>TEXT Show</c>, <c>TEXT Hide 0.5</c>, <c>TEXT Clear</c>, <c>TEXT STYLE=Title</c>, <c>TEXT EFFECT=none</c>: the text box.
/// <c>AUTOLINE 3 CONTINUE=true</c> lets lines go on by themselves until <c>AUTOLINE 0</c>: the next after 3 seconds, later ones after the box's usual time. <c>APPENDLINE</c> joins the next line to what follows it.
/// </summary>
public sealed class TextCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "TEXT";
    public const string AUTOLINE = "AUTOLINE";
    public const string APPENDLINE_ALIAS = "APPENDLINE";
    public const string TEXT_COMMAND_SHOW_OPTION_NAME = "Show";
    public const string TEXT_COMMAND_HIDE_OPTION_NAME = "Hide";
    public const string TEXT_COMMAND_LARGE_OPTION_NAME = "Large";
    public const string TEXT_COMMAND_SMALL_OPTION_NAME = "Small";
    public const string TEXT_COMMAND_CLEAR_OPTION_NAME = "Clear";
    public const string TEXT_STYLE_OPTION_NAME = "STYLE";
    public const string TEXTEFFECT_OPTION = "EFFECT";

    public static string CONTINUE => CommonCommandKeys.CONTINUE;

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases => [AUTOLINE, APPENDLINE_ALIAS];

    public override string WordsBehind(DialogueCommand command) =>
        command.EqualsAliasName(AUTOLINE) ? "CONTINUE=" : command.EqualsAliasName(APPENDLINE_ALIAS) ? "" : "Show Hide Large Small Clear STYLE= EFFECT= WAIT=";

    public static bool TryGetTextStyleAsset(StoryEventResources resources, DialogueCommand command, out string key, out string address)
    {
        key = command.ValueForKey(TEXT_STYLE_OPTION_NAME) ?? "";
        address = resources.StoryPresets.TextStyles?.GetValueOrDefault(key)?.Asset ?? "";
        return key.Length > 0;
    }
}

public sealed class TextPlaybackCommandHandler(TextCommandKey key) : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
        if (command.EqualsAliasName(TextCommandKey.APPENDLINE_ALIAS))
        {
            Presenter.EnableAppendLine(true);
            return true;
        }
        if (Presenter.GetPlaybackView<DialogueScriptPlaybackLineView>() is not { } lineView)
            return true;

        if (command.EqualsAliasName(TextCommandKey.AUTOLINE))
            (lineView.OverrideAutoTime, lineView.OverrideAutoAdvance) = (SecondsIn(command), command.ContainsKey(TextCommandKey.CONTINUE));
        else if (TextCommandKey.TryGetTextStyleAsset(Resources, command, out var style, out var address))
            routine = CommonCommandHandlers.RoutineWaiting(lineView.StartRoutine(lineView.LoadTextStyle(style, address)), command);
        else
            routine = lineView.StartRoutine(Playback_TEXT(lineView, command));
        return true;
    }

    /// <summary>AUTOLINE 0 leaves it to the reader again.</summary>
    private static float? SecondsIn(DialogueCommand command) => command.ParseFloatAt(0) is > 0 and var seconds || command.ContainsKey(TextCommandKey.CONTINUE) ? command.ParseFloatAt(0) : null;

    private static IEnumerator Playback_TEXT(DialogueScriptPlaybackLineView lineView, DialogueCommand command)
    {
        if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_SHOW_OPTION_NAME))
            yield return lineView.SetActiveTextBox(true, command.ParseFloatAt(1, 1));
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_HIDE_OPTION_NAME))
            yield return lineView.SetActiveTextBox(false, command.ParseFloatAt(1, 1));
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_LARGE_OPTION_NAME))
            lineView.SetTextSizeScale(2);
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_SMALL_OPTION_NAME))
            lineView.SetTextSizeScale(0.5f);
        else if (command.ContainsKV(TextCommandKey.TEXT_COMMAND_CLEAR_OPTION_NAME))
            lineView.CurrentSubLine.ClearAllText();
        else if (command.TryGetValue(TextCommandKey.TEXTEFFECT_OPTION, out var effect))
            lineView.SetTextEffect(effect);
    }
}

/// <summary>A text style is a template that must be there before the story begins.</summary>
public sealed class TextAssetLoader(TextCommandKey key) : StoryCommandAssetProviderBase<TextCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (TextCommandKey.TryGetTextStyleAsset(resources, command, out var style, out var address) && address.Length > 0)
            resources.AddAssetPath<SceneObject>(style, address, assetsCollected);
    }
}
