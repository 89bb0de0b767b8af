/*
 * Declares the words of the LAMPTOK story command, which drives the app for short films, and
 * collects the UI template that a line of it uses.
 */
namespace Nightlore;

/// <summary>`LAMPTOK NAME=MaxsDuck LIKES=500 TIME=3 HEARTS=true`, `LAMPTOK COMMENTS DELAY=0.5 DELAYMAX=2`, `LAMPTOK CLOSE`.</summary>
public sealed class LampTokCommandKey : StoryCommandKeyBase
{
    public const string COMMENTS = "COMMENTS";
    public const string HEARTS = "HEARTS";
    public const string CLOSE = "CLOSE";
    public const string DELAY = "DELAY";
    public const string DELAYMAX = "DELAYMAX";
    public const string NAME = "NAME";
    public const string FOLLOWERS = "FOLLOWERS";
    public const string LIKES = "LIKES";
    public const string COMMENTERS = "COMMENTERS";
    public const string BOOKMARKS = "BOOKMARKS";
    public const string TIME = "TIME";
    public const string Template = "Template";
    public const string FRAGMENT_ADDRESS = "LampTokFragment";
    public const string FRAGMENT_KEY = "@" + FRAGMENT_ADDRESS;

    public override string CommandName => "LAMPTOK";

    /// <summary>
    /// These words are written out, not built from the constants above, so a renamed or added word
    /// must be changed in both places.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) =>
        "COMMENTS CLOSE HEARTS= DELAY= DELAYMAX= NAME= FOLLOWERS= LIKES= COMMENTERS= BOOKMARKS= TIME= Template=";

    public static string? GetFragmentTemplateKey(DialogueCommand command) => command.ValueForKey(Template);
}

public sealed class LampTokAssetLoader(LampTokCommandKey key) : StoryCommandAssetProviderBase<LampTokCommandKey>(key)
{
    /// <summary>
    /// Unlike LAMPHIVE, the command names no content file, so the template is the only asset
    /// collected.
    /// </summary>
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected) =>
        StoryCommandAssetProviderUtility.CollectUITemplateAsset(resources, command, LampTokCommandKey.Template,
            LampTokCommandKey.FRAGMENT_KEY, assetsCollected);
}
