using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary><c>UILAYER Harbour</c> shows a piece of interface between the stage and the text, <c>UILAYER Harbour HIDE TIME=1</c> takes it away.</summary>
public sealed class UILayerCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "UILAYER";
    public const string TIME = "TIME";
    public const string HIDE = "HIDE";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => "* HIDE TIME=";

    /// <summary>None when the script names no template that is known.</summary>
    public static (Type Type, string Key, string Address)? GetAssetKey(DialogueCommand command, StoryEventResources resources)
    {
        var preset = StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.UITemplates);
        return resources.TryGetAssetPathByKey(command.FindFirstValue(static x => !x.HasKey), preset, out var key, out var address)
            ? (typeof(SceneObject), key, address)
            : null;
    }
}

public sealed class UILayerCommandLoader(UILayerCommandKey key) : StoryCommandAssetProviderBase<UILayerCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (UILayerCommandKey.GetAssetKey(command, resources) is var (type, name, address))
            resources.AddAssetPath(name, address, type, assetsCollected);
    }
}
