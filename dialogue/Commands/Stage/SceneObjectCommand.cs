/*
 * Defines the words of the object command and finds the template from which an object is made.
 * TryGetTemplateForLoading is static so that a handler can resolve a command just as CollectAsset
 * does when assets are gathered ahead.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class SceneObjectCommandKey : StoryCommandKeyBase
{
    public const string COMMAND_NAME = "OBJECT";
    public const string PIN_ACTOR = "PIN_ACTOR";
    public const string CLEAR_PIN_ACTOR = "CLEAR_PIN_ACTOR";
    /// <summary>
    /// Taken over from the common keys, so these words stay the same as in other commands.
    /// </summary>
    public const string DESTROY_NAME = CommonCommandKeys.DESTROY_NAME;
    public const string CLEAR = CommonCommandKeys.CLEAR;
    public const string AS = CommonCommandKeys.AS;
    public const string POS = "POS";

    public override string CommandName => COMMAND_NAME;

    /// <summary>Words in small letters, and those of <see cref="SceneObjectTargetGroup"/>, are for components of the object.</summary>
    public override string WordsBehind(DialogueCommand command) =>
        $"* DESTROY CLEAR AS= POS= PIN_ACTOR= CLEAR_PIN_ACTOR= SET_PARENT*= FADE_IN= FADE_OUT= ACTIVE= NAME= TAG= weight= time= auto_zoom= {SceneObjectTargetGroup.Words} {CommonCommandKeys.PlacingWords}";
}

public sealed class TemplateCommandLoader(SceneObjectCommandKey key) : StoryCommandAssetProviderBase<SceneObjectCommandKey>(key)
{
    /// <summary>The object's name, the key of its template (the name, unless AS says otherwise) and the template's address.</summary>
    public static bool TryGetTemplateForLoading(DialogueCommand command, StoryEventResources resources, out string? key, out string? asKey, out string? address)
    {
        (key, asKey, address) = (null, null, null);
        // The first value without a key is the object's name. Without one, all three results stay
        // null.
        if (command.FindFirstValue(static x => !x.HasKey) is not { } name)
            return false;
        (key, asKey) = (name, command.ValueForKey(SceneObjectCommandKey.AS, name));
        // The template is looked up by asKey, not by the name: "Rain AS=Storm" gives the name Rain
        // and the template Storm, while "Rain" alone gives Rain for both.
        var isFound = resources.TryGetAssetPathByKey(asKey, StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.FX), out _, out var path);
        address = isFound ? path : null;
        // On false the name and asKey may still be set, with just the address null. A caller can
        // go on with them.
        return isFound;
    }

    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // Registered under the template's key, so objects with different names but the same AS
        // share one entry.
        if (TryGetTemplateForLoading(command, resources, out _, out var asKey, out var address))
            resources.AddAssetPath<SceneObject>(asKey!, address!, assetsCollected);
    }
}
