using Nightlore.Engine;

namespace Nightlore;

/// <summary>
/// <c>SHOWPOPUP Bag</c> opens a screen of the game over the story and waits until the player closes it, unless <c>fire_and_forget</c> follows.
/// <c>BEGINPOPUP</c> lets the story go on, and <c>ENDPOPUP</c> waits for what it opened.
/// </summary>
public sealed class ShowPopupCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "SHOWPOPUP";
    public const string COMMAND_BEGIN_ALIAS = "BEGINPOPUP";
    public const string COMMAND_END_ALIAS = "ENDPOPUP";
    public const string COMMAND_HIDE_VIEW = "HIDEVIEW";
    public const string COMMAND_MANGA_FORCE_AUTOPLAY = "MANGA_AUTOPLAY";
    public const string FIRE_AND_FORGET = "fire_and_forget";

    /// <summary>The popup tells a story in pictures, from the template that is named next.</summary>
    public const string SEQUENCE = "Sequence";

    public override string CommandName => COMMAND_NAME;
    public override string[] Aliases { get; } = [COMMAND_BEGIN_ALIAS, COMMAND_END_ALIAS, COMMAND_HIDE_VIEW, COMMAND_MANGA_FORCE_AUTOPLAY];

    public override bool IsOverAtOnce(DialogueCommand command) =>
        !command.EqualsAliasName(COMMAND_HIDE_VIEW) && !command.EqualsAliasName(COMMAND_BEGIN_ALIAS) && !command.EqualsAliasName(COMMAND_END_ALIAS);
}

/// <summary>A story in pictures may arrive while the chapter plays.</summary>
public sealed class ShowPopupCommandLoader(ShowPopupCommandKey key) : StoryCommandAssetProviderBase<ShowPopupCommandKey>(key)
{
    public static bool IsMangaPopup(DialogueCommand command) => command.ContainsValue(ShowPopupCommandKey.SEQUENCE);

    public static List<CommandArgs> WithoutForget(DialogueCommand command)
    {
        var args = command.Args.ToList();
        if (args.IndexOfKeyOrValue(ShowPopupCommandKey.FIRE_AND_FORGET) is >= 0 and var index)
            args.RemoveAt(index);
        return args;
    }

    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        var args = WithoutForget(command);
        if (args.IndexOfValue(ShowPopupCommandKey.SEQUENCE) is not (>= 0 and var index) || args.ValueAt(index + 1) is not { } address)
            return;
        resources.AddAssetPath<SceneObject>(address, address, assetsCollected);
        resources.AddAssetSkipPreloadWait<SceneObject>(address);
    }
}
