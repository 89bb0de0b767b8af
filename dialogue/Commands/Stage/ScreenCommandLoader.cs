/*
 * Registers the assets a screen command will need before it plays: a camera template, a noise
 * profile or a material. CollectAsset tries the camera first, then the words of the plain screen
 * command, and looks up each name among the matching story presets. ValueAfter finds the name that
 * belongs to a word.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Cameras, and how the whole picture trembles and looks.</summary>
public sealed class ScreenCommandLoader(ScreenCommandKey key) : StoryCommandAssetProviderBase<ScreenCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // Must come before the camera lookup, which ignores the alias and would treat the selected
        // name as a template to load.
        if (command.EqualsAliasName(ScreenCommandKey.CAMERA_SELECT))
            return;
        if (key.TryGetCameraNameAndAddress(resources, command, out var name, out var address))
        {
            resources.AddAssetPath<SceneObject>(name, address, assetsCollected);
            return;
        }
        // Only the plain command goes on to NOISE and MATERIAL; an alias whose name matched no
        // template ends here.
        if (!command.EqualsAliasName(ScreenCommandKey.COMMAND_NAME))
            return;
        var presets = resources.StoryPresets;
        if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER))
            Collect<NoiseProfile>(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER, StoryPresets.CreateFunc_GetPresetAddress(presets.ScreenNoises));
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER))
            Collect<Material>(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER, StoryPresets.CreateFunc_GetPresetAddress(presets.ScreenMaterials));

        void Collect<T>(string word, Func<string, string?> preset)
        {
            // A name that can't be resolved to a path adds nothing and raises no error here.
            if (resources.TryGetAssetPathByKey(ValueAfter(command, word), preset, out var asset, out var path))
                resources.AddAssetPath<T>(asset, path, assetsCollected);
        }
    }

    /// <summary>The first value without a key behind a word.</summary>
    internal static string? ValueAfter(DialogueCommand command, string word) =>
        command.IndexOfKeyOrValue(word) is >= 0 and var at && command.FindIndex(at + 1, static x => !x.HasKey) is >= 0 and var found
            ? command.Args[found].Value : null;
}
