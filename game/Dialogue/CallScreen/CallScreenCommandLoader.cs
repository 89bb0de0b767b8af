/*
 * Turns a CALLSCREEN command into the assets and the name path that a call needs. CollectAsset
 * registers template, ringtone and portrait with the story's resources, using the same static
 * getters that other code can call to learn the names under which they were registered.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the caller's portrait, name and ringtone.</summary>
public sealed class CallScreenCommandLoader(CallScreenCommandKey key) : StoryCommandAssetProviderBase<CallScreenCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        StoryCommandAssetProviderUtility.CollectUITemplateAsset(resources, command, CallScreenCommandKey.TEMPLATE,
            CallScreenCommandKey.DEFAULT_FRAGMENT_KEY, assetsCollected);
        var ringtone = GetRingtoneNameFromCommand(command);
        // A ringtone without a path is skipped, and the portrait is still collected.
        if (SFXCommandLoader.GetAssetPath(ringtone, resources) is { } sound)
            resources.AddAssetPath<AudioClip>(ringtone, sound, assetsCollected);
        if (GetPortraitName(command) is { } portrait)
            resources.AddAssetPath<Sprite>(portrait, "FS" + portrait, assetsCollected);
    }

    /// <summary>
    /// Falls back to the usual ringtone, so the result is never null.
    /// </summary>
    public static string GetRingtoneNameFromCommand(DialogueCommand command) =>
        ValueBehind(command, CallScreenCommandKey.RINGTONE) ?? CallScreenCommandKey.UsualRingtone;

    public static string? GetPortraitName(DialogueCommand command) => ValueBehind(command, CallScreenCommandKey.PORTRAIT);

    /// <summary>The table and entry of the caller's name; none for an unknown caller.</summary>
    public static string? GetCallNamePath(DialogueCommand command, StoryEventResources resources, Func<string, string?> nameKeyOf)
    {
        // An explicit NAME goes before the portrait. With neither, or with a portrait that has no
        // name key, the result is null.
        if (command.ValueForKey(CallScreenCommandKey.CALLER_NAME) is not { } name)
            return GetPortraitName(command) is { } portrait && nameKeyOf(portrait) is { } key ? "Monsters/" + key : null;
        if (name.StartsWith('@'))
            return name[1..];
        // A name that is no localized entry is taken as a key of the UI table: Unknown becomes
        // UI/Unknown.
        return resources.TryGetLocalizedEntry(name, out var entry) ? $"{entry.Table}/{entry.Key}" : "UI/" + name;
    }

    /// <summary>Joined to the word by a sign, or the next word.</summary>
    private static string? ValueBehind(DialogueCommand command, string word)
    {
        if (command.ValueForKey(word) is { } value)
            return value;
        // A negative index means that the word is absent, which gives null.
        return command.IndexOfValue(word) is var index and >= 0 ? command.KeylessValueAt(index + 1) : null;
    }
}
