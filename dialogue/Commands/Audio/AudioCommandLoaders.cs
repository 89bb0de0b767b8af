/*
 * Works out which clips a command needs and registers their addresses with the story's resources.
 * CollectAsset reads the keys from the command, turns each into an address and adds it under that
 * same key, by which the playback controller later asks for the clip. Some of the static key
 * readers also serve the command handlers, so a change to them affects loading and playing alike.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the sounds of a command before its story starts. The key of a sound is a preset's name, or an address behind an @.</summary>
public sealed class BGMCommandLoader(BGMCommandKey key) : StoryCommandAssetProviderBase<BGMCommandKey>(key)
{
    /// <summary>
    /// Takes the first plain word other than STOP: "BGM Home STOP" gives Home, and "BGM STOP" gives
    /// null.
    /// </summary>
    public static string? GetAudioKey(DialogueCommand command) =>
        command.FindFirstValue(x => !x.HasKey && !x.EqualsValue(BGMCommandKey.BGM_STOP_NAME));

    public static string? GetIntroAudioKey(DialogueCommand command) => command.ValueForKey(BGMCommandKey.BGM_IntroParamPrefix, null);

    public static string? GetOutroAudioKey(DialogueCommand command) => command.ValueForKey(BGMCommandKey.BGM_OutroParamPrefix, null);

    /// <summary>
    /// A key that is itself an address wins over the presets. The result is null if no preset has
    /// that name, and CollectAsset then leaves the key out.
    /// </summary>
    public static string? GetAssetPath(string key, StoryEventResources resources) =>
        StoryPresets.TryGetKeyAsAddress(key, out var address) ? address : resources.StoryPresets.BGM?.GetValueOrDefault(key)?.Asset;

    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // A command with STOP is collected too, since StopBGM needs the clip to find what it
        // should stop.
        foreach (var name in new[] { GetAudioKey(command), GetIntroAudioKey(command), GetOutroAudioKey(command) })
        {
            if (name is not null && GetAssetPath(name, resources) is { } address)
                resources.AddAssetPath<AudioClip>(name, address, assetsCollected);
        }
    }
}

public sealed class SFXCommandLoader(SFXCommandKey key) : StoryCommandAssetProviderBase<SFXCommandKey>(key)
{
    /// <summary>
    /// LOOP and STOP may also stand in front of the name: "SFX LOOP Rain" gives Rain.
    /// </summary>
    public static string? GetSFXAudioKey(DialogueCommand command) =>
        command.FindFirstValue(x => !x.HasKey && !x.EqualsValue(SFXCommandKey.LOOP) && !x.EqualsValue(SFXCommandKey.STOP));

    public static string? GetSFXIntroAudioKey(DialogueCommand command) => command.ValueForKey(SFXCommandKey.INTRO, null);

    public static string? GetSFXOutroAudioKey(DialogueCommand command) => command.ValueForKey(SFXCommandKey.OUTRO, null);

    public static string? GetAssetPath(string key, StoryEventResources resources) =>
        StoryPresets.TryGetKeyAsAddress(key, out var address) ? address : resources.StoryPresets.SFX?.GetValueOrDefault(key)?.Asset;

    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        foreach (var name in new[] { GetSFXAudioKey(command), GetSFXIntroAudioKey(command), GetSFXOutroAudioKey(command) })
        {
            if (name is not null && GetAssetPath(name, resources) is { } address)
                resources.AddAssetPath<AudioClip>(name, address, assetsCollected);
        }
    }
}

public sealed class VoiceCommandLoader(VoiceCommandKey key) : StoryCommandAssetProviderBase<VoiceCommandKey>(key)
{
    public static string? GetVoiceAssetKey(DialogueCommand command) => command.ValueAt(0, null);

    /// <summary>
    /// Without a key the resources aren't asked and both results are empty texts, not null. True
    /// means that a path was found.
    /// </summary>
    public static bool TryGetVoiceAssetFullPath(DialogueCommand command, StoryEventResources resources, out string key, out string path)
    {
        key = GetVoiceAssetKey(command) ?? "";
        path = key.Length > 0 ? resources.GetVoiceAssetFullPath(key) : "";
        return path.Length > 0;
    }

    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // The first word behind OVERRIDESPEAKER is a speaker and would be looked up as a voice
        // without the check of the alias.
        if (command.EqualsAliasName(VoiceCommandKey.COMMAND_NAME) && TryGetVoiceAssetFullPath(command, resources, out var name, out var address))
            resources.AddVoiceAtNode(node, name, address, assetsCollected);
    }
}
