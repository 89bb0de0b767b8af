namespace Nightlore;

/// <summary>
/// <c>TEXT Show</c>, <c>TEXT Hide 0.5</c>, <c>TEXT Clear</c>, <c>TEXT STYLE=Title</c>, <c>TEXT EFFECT=none</c>: the text box.
/// <c>AUTOLINE 3 CONTINUE=true</c> lets lines go on by themselves until <c>AUTOLINE 0</c>: the next after 3 seconds, later ones after the box's usual time.
/// <c>APPENDLINE</c> joins the next line to what follows it.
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
