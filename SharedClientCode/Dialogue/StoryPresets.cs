/*
 * Holds the tables that turn names in stories into asset addresses, and the preset types that fill
 * them. A key resolves in one of two ways: TryGetKeyAsAddress accepts an address written out with
 * its sign, while a delegate from CreateFunc_GetPresetAddress looks a name up in one table.
 * Neither calls the other, so the caller combines them. IDialoguePresetAsset lets the same helpers
 * serve tables of different presets; the other settings, such as colours and sizes, are only
 * carried here.
 */
namespace Duskmere;

/// <summary>A preset with the address of an asset.</summary>
public interface IDialoguePresetAsset
{
    string? Asset { get; set; }
}

/// <summary>
/// Maps the names that writers use for actors, places, sounds and effects to the addresses of the assets.
/// Writers may also give an address itself, with an @ before it.
/// </summary>
public sealed class StoryPresets
{
    private const char AddressSign = '@';

    public Dictionary<string, DialogueActorPreset>? Actors { get; set; }
    public Dictionary<string, DialogueTutorialActorPreset>? TutorialActors { get; set; }
    public Dictionary<string, DialogueSceneObjectPreset>? FX { get; set; }
    public Dictionary<string, DialogueSceneObjectPreset>? TextStyles { get; set; }
    public Dictionary<string, DialogueSceneObjectPreset>? Transitions { get; set; }
    public Dictionary<string, DialogueScenePreset>? Scenes { get; set; }
    public Dictionary<string, DialogueSpritePreset>? Backgrounds { get; set; }
    public Dictionary<string, DialogueSceneObjectPreset>? UITemplates { get; set; }
    public Dictionary<string, ImagePropPreset>? ImageProps { get; set; }
    public Dictionary<string, DialogueAudioPreset>? BGM { get; set; }
    public Dictionary<string, DialogueAudioPreset>? SFX { get; set; }
    public Dictionary<string, DialogueMaterialPreset>? ScreenMaterials { get; set; }
    public Dictionary<string, DialogueDataAssetPreset>? ScreenNoises { get; set; }
    public StoryCameraPresets? Cameras { get; set; }
    public Dictionary<string, DialogueSceneObjectPreset>? CameraTemplates { get; set; }
    /// <summary>
    /// DialogueHeaderPreset has no Asset, so the type constraint keeps this table out of the two
    /// lookup helpers below.
    /// </summary>
    public Dictionary<string, DialogueHeaderPreset>? Headers { get; set; }

    /// <summary>
    /// Consults no table, so true means only that the key has the form of an address, not that the
    /// asset exists.
    /// </summary>
    public static bool TryGetKeyAsAddress(string? key, out string? address)
    {
        address = key is { Length: > 1 } && key[0] == AddressSign ? key[1..] : null;
        return address != null;
    }

    /// <summary>Finds a name's address in one table, which may be missing.</summary>
    public static Func<string, string?> CreateFunc_GetPresetAddress<T>(IReadOnlyDictionary<string, T>? presets)
        where T : class, IDialoguePresetAsset =>
        name => presets?.GetValueOrDefault(name)?.Asset;

    /// <summary>
    /// Tests the name alone: a preset whose Asset is null counts as present here, though
    /// CreateFunc_GetPresetAddress returns null for it. The delegate keeps the table it was given,
    /// so it sees entries added later but not a new dictionary assigned to the property.
    /// </summary>
    public static Func<string, bool> ContainsAddress<T>(IReadOnlyDictionary<string, T>? presets)
        where T : class, IDialoguePresetAsset =>
        name => presets?.ContainsKey(name) == true;
}

public sealed class StoryCameraPresets
{
    public Dictionary<string, DialogueSceneObjectPreset>? Shakes { get; set; }
    public Dictionary<string, DialogueMaterialPreset>? ShaderMaterials { get; set; }
    public Dictionary<string, DialogueDataAssetPreset>? NoiseProfiles { get; set; }
}

public sealed class DialogueActorPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
}

/// <summary>
/// A type apart from DialogueActorPreset despite the same shape, so the compiler refuses a table of
/// one where the other is declared.
/// </summary>
public sealed class DialogueTutorialActorPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
}

public sealed class DialogueSceneObjectPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
}

/// <summary>
/// The nested presets are whole objects with an Asset of their own, not names to look up in
/// Backgrounds or BGM.
/// </summary>
public sealed class DialogueScenePreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
    public DialogueSpritePreset? Background { get; set; }
    public DialogueAudioPreset? BGM { get; set; }
    public DialogueAudioPreset? AmbientAudio { get; set; }
}

/// <summary>
/// Nullable settings keep "not given" apart from a given false or zero.
/// </summary>
public sealed class DialogueSpritePreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
    public string? Color { get; set; }
    public bool? PreserveAspect { get; set; }
    public bool? NativeSize { get; set; }
    public TransformPreset? Transform { get; set; }
    public TransformPreset? Frame { get; set; }
}

/// <summary>
/// Position, size and padding sit directly on the preset, whereas DialogueSpritePreset nests them
/// in a TransformPreset.
/// </summary>
public sealed class ImagePropPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
    public string? Color { get; set; }
    public bool? PreserveAspect { get; set; }
    public bool? NativeSize { get; set; }
    public Vector2Preset? Position { get; set; }
    public Vector2Preset? Size { get; set; }
    public float? LeftPadding { get; set; }
    public float? RightPadding { get; set; }
    public float? TopPadding { get; set; }
    public float? BottomPadding { get; set; }
}

public sealed class TransformPreset
{
    public Vector2Preset? Position { get; set; }
    public Vector2Preset? Size { get; set; }
    public Vector2Preset? Pivot { get; set; }
    public Vector2Preset? AnchorMin { get; set; }
    public Vector2Preset? AnchorMax { get; set; }

    /// <summary>In degrees.</summary>
    public Vector3Preset? Rotation { get; set; }
    public Vector2Preset? Scale { get; set; }
    public PaddingPreset? Padding { get; set; }
}

/// <summary>
/// As a struct behind nullable properties, it is replaced whole rather than edited in place; null
/// differs from (0, 0).
/// </summary>
public record struct Vector2Preset(float X, float Y);

public record struct Vector3Preset(float X, float Y, float Z);

/// <summary>
/// Each side is optional by itself, so a given 0 can be told from a side left out.
/// </summary>
public sealed class PaddingPreset
{
    public float? Left { get; set; }
    public float? Right { get; set; }
    public float? Top { get; set; }
    public float? Bottom { get; set; }
}

public sealed class BorderPreset
{
    public float? Width { get; set; }
    public string? Color { get; set; }
}

public sealed class DialogueAudioPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
    public float? Volume { get; set; }
}

public sealed class DialogueMaterialPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
}

public sealed class DialogueDataAssetPreset : IDialoguePresetAsset
{
    public string? Asset { get; set; }
    public string? Overrides { get; set; }
}

/// <summary>What becomes of an object on the stage when others appear.</summary>
public enum DialogueObjectLifetimeType
{
    /// <summary>
    /// The written numbers keep each value fixed if members are reordered; Focus, being 0, is what
    /// an unset field holds.
    /// </summary>
    Focus = 0,
    Active = 1,
    Destroy = 2,
}
