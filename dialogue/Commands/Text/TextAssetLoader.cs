using Nightlore.Engine;

namespace Nightlore;

/// <summary>A text style is a template that must be there before the story begins.</summary>
public sealed class TextAssetLoader(TextCommandKey key) : StoryCommandAssetProviderBase<TextCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (TextCommandKey.TryGetTextStyleAsset(resources, command, out var style, out var address) && address.Length > 0)
            resources.AddAssetPath<SceneObject>(style, address, assetsCollected);
    }
}
