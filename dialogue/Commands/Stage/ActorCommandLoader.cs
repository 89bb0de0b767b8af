using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the template of an actor, and the pictures that it is made of.</summary>
public sealed class ActorCommandLoader(ActorCommandKey key) : StoryCommandAssetProviderBase<ActorCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (command.FindFirstValue(static x => !x.HasKey) is not { Length: > 0 } name)
            return;
        var preset = StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.Actors);
        var template = command.ValueForKey(CommonCommandKeys.AS, name);
        if (!resources.TryGetAssetPathByKey(template, preset, out var templateKey, out var address))
            return;
        resources.AddAssetPath<SceneObject>(templateKey, address, assetsCollected);
        // With its ending: a scope keeps one asset under one address, and the bare one is the template's.
        // Small figures have a file of that name, too, which holds a skeleton.
        var pictures = address + ".json";
        if (address.StartsWith(nameof(Actor), StringComparison.Ordinal) && Host.Current.Part<AssetLibrary>().FindLocations(pictures, typeof(Actor)).Count > 0)
            resources.AddAssetPath<Actor>(templateKey, pictures, assetsCollected);
    }
}
