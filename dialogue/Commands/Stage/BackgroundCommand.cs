/*
 * Works out which picture a background command means and registers it for loading. Ordinary and
 * tutorial backgrounds share the base class and its presets, and differ in their words and in what
 * their loaders collect. The loaders and GetAsset both go through TryFind, so a picture is looked
 * up under the same key under which it was registered. The ordinary key also reads the parallax
 * settings of a command.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Finds the picture that a command names: by its preset, or by its address after an "@".</summary>
public abstract class BackgroundCommandKeyBase : StoryCommandKeyBase
{
    public const string OPACITY_NAME = "OPACITY";

    public string? GetAssetKey(DialogueCommand command, StoryEventResources resources) => TryFind(command, resources, out var key, out _) ? key : null;

    /// <summary>None while it isn't loaded.</summary>
    public Sprite? GetAsset(DialogueCommand command, StoryEventResources resources) => resources.GetAssetOrDefault<Sprite>(GetAssetKey(command, resources));

    /// <summary>
    /// Takes the key itself and not a command, so it asks the presets directly without choosing an
    /// argument first.
    /// </summary>
    public string? GetAssetAddress(string assetKey, StoryEventResources resources) => AddressOf(resources)(assetKey);

    /// <summary>
    /// FindAssetIndexDefault chooses the argument that names the picture, and the presets turn it
    /// into an address. Key and address are meant for use only when the result is true.
    /// </summary>
    internal bool TryFind(DialogueCommand command, StoryEventResources resources, out string key, out string address) =>
        resources.TryGetAssetPathDefault(command, resources.FindAssetIndexDefault(command), AddressOf(resources), out key, out address);

    /// <summary>
    /// Gives a function from a preset's name to its address, because the path lookups of the
    /// resources take the presets in that form.
    /// </summary>
    private static Func<string, string?> AddressOf(StoryEventResources resources) =>
        StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.Backgrounds);
}

public sealed class BackgroundCommandKey : BackgroundCommandKeyBase
{
    public const string COMMAND_NAME = "BACKGROUND";
    public const string PARALLAX = "PARALLAX";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => $"* in out crossfade PARALLAX= Alignment= WAIT= {CommonCommandKeys.PlacingWords}";

    /// <summary>Reads `PARALLAX=("position": 0.2, "scale": 1)`; either may be left out.</summary>
    public bool TryGetParallaxKey(DialogueCommand command, out float? position, out float? scale)
    {
        (position, scale) = (null, null);
        // Both values are still null here, so a caller who gets false finds nothing half read.
        if (!command.TryGetValue(PARALLAX, out var value) || !CommonCommandHandlers.TryGetJsonString(value, out var json))
            return false;
        // Unlike the colours of actors, errors aren't wrapped here: malformed JSON, or a value
        // that is no number, throws to the caller.
        using var document = System.Text.Json.JsonDocument.Parse(json!);
        if (document.RootElement.TryGetProperty("position", out var way))
            position = way.GetSingle();
        if (document.RootElement.TryGetProperty("scale", out var size))
            scale = size.GetSingle();
        // True means that brackets were found, not that both values were: ("position": 0.2) gives
        // 0.2 and null, and empty JSON braces would give null twice.
        return true;
    }
}

public sealed class TutorialBackgroundCommandKey : BackgroundCommandKeyBase
{
    public const string COMMAND_NAME = "TUT_BACKGROUND";

    public override string CommandName => COMMAND_NAME;

    public override string WordsBehind(DialogueCommand command) => "* OPACITY=";
}

public sealed class BackgroundCommandLoader(BackgroundCommandKey key) : StoryCommandAssetProviderBase<BackgroundCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        if (!key.TryFind(command, resources, out var asset, out var address))
            return;
        // Registered under the key that TryFind gives, which is the one GetAsset asks for later.
        resources.AddAssetPath<Sprite>(asset, address, assetsCollected);
        // A second picture is wanted only if a host is running, its screen has room to spare and
        // WidePlace knows one for this address. It is registered with its address as its key, so
        // the entry of the ordinary picture stays as it is.
        if (Host.CurrentOrNull is { } host && host.Part<GameScreen>().Room > 0 && WidePlace.Find(host.Part<AssetLibrary>(), address) is { } wide)
            resources.AddAssetPath<Sprite>(wide, wide, assetsCollected);
    }
}

public sealed class TutorialBackgroundCommandLoader(TutorialBackgroundCommandKey key) : StoryCommandAssetProviderBase<TutorialBackgroundCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // No wide picture is looked for here, whatever room the screen has.
        if (key.TryFind(command, resources, out var asset, out var address))
            resources.AddAssetPath<Sprite>(asset, address, assetsCollected);
    }
}
