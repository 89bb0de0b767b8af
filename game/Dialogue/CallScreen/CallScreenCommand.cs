/*
 * Defines the words of the CALLSCREEN story command and reads their values from a command.
 * CollectAsset registers what a call needs: the screen template, the ringtone if a path is found
 * for it, and the portrait if one is named. The static methods work without an instance and find
 * the same names from the command alone. ValueBehind does the reading for ringtone and portrait,
 * while the caller's name is read only in its form with a sign.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>`CALLSCREEN INCOMING PORTRAIT=CharPerAcademy NAME=@Monsters/CharPerName CLOCK=23:55`, `CALLSCREEN OUTGOING CONNECTED`, `CALLSCREEN CLOSE`.</summary>
public sealed class CallScreenCommandKey : StoryCommandKeyBase
{
    public const string OUTGOING = "OUTGOING";
    public const string INCOMING = "INCOMING";
    public const string CONNECTED = "CONNECTED";
    public const string RINGTONE = "RINGTONE";
    public const string PORTRAIT = "PORTRAIT";
    public const string CALLER_NAME = "NAME";
    public const string CLOCK = "CLOCK";
    public const string CLOSE = "CLOSE";
    public const string DECLINE = "DECLINE";
    public const string PULSE_SCALE = "PULSE_SCALE";
    public const string PULSE_COLOR = "PULSE_COLOR";
    public const string TEMPLATE = "Template";
    public const string DEFAULT_FRAGMENT_KEY = "@CallScreenFragment";
    /// <summary>
    /// Used when the command names no ringtone, so a ringtone name is never missing.
    /// </summary>
    public const string UsualRingtone = "phonering";

    public override string CommandName => "CALLSCREEN";

    /// <summary>
    /// Words that end in an equals sign take a value. The text repeats the constants above, so a
    /// changed or added word must be entered here, too.
    /// </summary>
    public override string WordsBehind(DialogueCommand command) =>
        "OUTGOING INCOMING CONNECTED CLOSE RINGTONE= PORTRAIT= NAME= CLOCK= DECLINE= PULSE_SCALE= PULSE_COLOR= Template=";
}

/// <summary>Finds the caller's portrait, name and ringtone.</summary>
public sealed class CallScreenCommandLoader(CallScreenCommandKey key) : StoryCommandAssetProviderBase<CallScreenCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        StoryCommandAssetProviderUtility.CollectUITemplateAsset(resources, command, CallScreenCommandKey.TEMPLATE, CallScreenCommandKey.DEFAULT_FRAGMENT_KEY, assetsCollected);
        var ringtone = GetRingtoneNameFromCommand(command);
        if (SFXCommandLoader.GetAssetPath(ringtone, resources) is { } sound)
            resources.AddAssetPath<AudioClip>(ringtone, sound, assetsCollected);
        // The asset is registered under the plain name but loaded from the prefixed one:
        // CharPerAcademy is found at FSCharPerAcademy.
        if (GetPortraitName(command) is { } portrait)
            resources.AddAssetPath<Sprite>(portrait, "FS" + portrait, assetsCollected);
    }

    public static string GetRingtoneNameFromCommand(DialogueCommand command) => ValueBehind(command, CallScreenCommandKey.RINGTONE) ?? CallScreenCommandKey.UsualRingtone;

    public static string? GetPortraitName(DialogueCommand command) => ValueBehind(command, CallScreenCommandKey.PORTRAIT);

    /// <summary>The table and entry of the caller's name; none for an unknown caller.</summary>
    public static string? GetCallNamePath(DialogueCommand command, StoryEventResources resources, Func<string, string?> nameKeyOf)
    {
        // Without NAME the portrait decides: if nameKeyOf turns it into CharPerName, the result is
        // Monsters/CharPerName.
        if (command.ValueForKey(CallScreenCommandKey.CALLER_NAME) is not { } name)
            return GetPortraitName(command) is { } portrait && nameKeyOf(portrait) is { } key ? "Monsters/" + key : null;
        if (name.StartsWith('@'))
            return name[1..];
        return resources.TryGetLocalizedEntry(name, out var entry) ? $"{entry.Table}/{entry.Key}" : "UI/" + name;
    }

    /// <summary>Joined to the word by a sign, or the next word.</summary>
    private static string? ValueBehind(DialogueCommand command, string word)
    {
        // The form with a sign wins. Otherwise the value is the keyless word after the given one:
        // in INCOMING PORTRAIT CharPerAcademy, PORTRAIT is followed by CharPerAcademy.
        if (command.ValueForKey(word) is { } value)
            return value;
        return command.IndexOfValue(word) is var index and >= 0 ? command.KeylessValueAt(index + 1) : null;
    }
}
