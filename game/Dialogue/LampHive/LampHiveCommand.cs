/*
 * Declares the words of the LAMPHIVE story command and collects the assets that a line of it
 * names: the UI template and, where the line gives an address, the forum's content.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>`LAMPHIVE TheLanding`, `LAMPHIVE GO=Shoes`, `LAMPHIVE GO=return`, `LAMPHIVE HIDE`.</summary>
public sealed class LampHiveCommandKey : StoryCommandKeyBase
{
    public const string Hide = "HIDE";
    public const string Go = "GO";
    public const string Return = "return";
    public const string Template = "Template";
    public const string FragmentKey = "@LampHiveFragment";

    public override string CommandName => "LAMPHIVE";

    public override string WordsBehind(DialogueCommand command) => "HIDE * GO= Template=";

    public static string? GetFragmentTemplateKey(DialogueCommand command) => command.ValueForKey(Template);
}

public sealed class LampHiveCommandAssetLoader(LampHiveCommandKey key) : StoryCommandAssetProviderBase<LampHiveCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        StoryCommandAssetProviderUtility.CollectUITemplateAsset(resources, command, LampHiveCommandKey.Template,
            LampHiveCommandKey.FragmentKey, assetsCollected);
        // A HIDE line, or one with only keyed words such as GO=Shoes, gives no address, so just
        // the template is collected.
        if (LampHivePlayback.AddressIn(command) is { } address)
            resources.AddAssetPath<TextAsset>(address, address, assetsCollected);
    }
}
