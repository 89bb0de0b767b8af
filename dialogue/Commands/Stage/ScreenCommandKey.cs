/*
 * Defines the script words of the screen command and its aliases, and tells which form a command
 * takes by the alias it was written with. Apart from TryGetCameraNameAndAddress, the Try methods
 * test that alias and hand back a camera name or a blend; playback asks them in turn until one
 * says yes. Names follow one shared rule, kept in NameIn: the first argument without a key.
 */
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

public sealed class ScreenCommandKey : StoryCommandKeyBase, IStoryCommandAlias
{
    public const string COMMAND_NAME = "SCREEN";
    public const string SCREEN_COMMAND_SHAKE_PARAMETER = "SHAKE";
    public const string SCREEN_COMMAND_MATERIAL_PARAMETER = "MATERIAL";
    public const string SCREEN_COMMAND_NOISE_PARAMETER = "NOISE";
    public const string SCREEN_COMMAND_FOCUS_LEFT_PARAMETER = "LEFT";
    public const string SCREEN_COMMAND_FOCUS_CENTER_PARAMETER = "CENTER";
    public const string SCREEN_COMMAND_FOCUS_RIGHT_PARAMETER = "RIGHT";
    public const string SCREEN_COMMAND_FOCUS_CLEAR_PARAMETER = "CLEAR";
    public const string SCREEN_COMMAND_FOCUS_LOCK_PARAMETER = "LOCK";
    public const string SCREEN_COMMAND_FOCUS_INSTANT_PARAMETER = "INSTANT";
    public const string SCREEN_FADE_IN = "FADEIN";
    public const string SCREEN_FADE_OUT = "FADEOUT";
    public const string SCREEN_FADE_COLOR = "COLOR";
    public const string FOCUS_ALIAS = "FOCUS";
    public const string ZOOM = "ZOOM";
    public const string PAN_ALIAS_NAME = "PAN";
    public const string TIME = "TIME";
    public const string EASE = "EASE";
    public const string DElAY = "DELAY";
    public const string MOSAIC = "MOSAIC";
    public const string CAMERA = "CAMERA";
    public const string CAMERA_COPY = "CAMERA_COPY";
    public const string CAMERA_BLEND = "CAMERA_BLEND";
    public const string CAMERA_SELECT = "CAMERA_SELECT";
    public const string CAMERA_BLEND_CLEAR = "CAMERA_BLEND_CLEAR";
    public const string SCREEN_COMMAND_CAMERA_EXTEND_BOUNDS = "CAMERA_EXTEND_BOUNDS";

    /// <summary>
    /// Shared by CAMERA and CAMERA_COPY, so a word added here is offered for both. The space at the
    /// end of the first part keeps TAG= apart from the first placing word.
    /// </summary>
    private const string CameraWords =
        "ZOOM= DUTCH= TARGET= TARGET_OFFSET*= PRIORITY= CONFINE= START_AT_TARGET= NOISE_AMPLITUDE= NOISE_FREQUENCY= TIME= EASE= ACTIVE= NAME= TAG= "
            + CommonCommandKeys.PlacingWords;

    public override string CommandName => COMMAND_NAME;

    /// <summary>
    /// An alias added here also needs an arm in WordsBehind and a branch in the playback handler,
    /// or it is treated as a plain screen command.
    /// </summary>
    public override string[] Aliases =>
    [
        FOCUS_ALIAS, PAN_ALIAS_NAME, MOSAIC, CAMERA, CAMERA_COPY, CAMERA_BLEND, CAMERA_BLEND_CLEAR, CAMERA_SELECT, SCREEN_COMMAND_CAMERA_EXTEND_BOUNDS,
    ];

    /// <summary>
    /// The alias decides first, upper-cased because the patterns match by exact case. A command
    /// without one of these aliases is told apart by its words, in the order SHAKE, NOISE,
    /// MATERIAL; with none of them the general list is the answer.
    /// </summary>
    public override string? WordsBehind(DialogueCommand command) => command.Alias.ToUpperInvariant() switch
    {
        FOCUS_ALIAS => "LEFT CENTER RIGHT CLEAR LOCK INSTANT LEFT= CENTER= RIGHT= WAIT=",
        PAN_ALIAS_NAME => "TIME= EASE= WAIT=",
        MOSAIC => $"CLEAR WAIT= {CommonCommandKeys.PlacingWords}",
        CAMERA => "* DESTROY WAIT= " + CameraWords,
        CAMERA_COPY => "* FROM= " + CameraWords,
        CAMERA_BLEND or CAMERA_BLEND_CLEAR => "FROM= TO= BLEND= TIME=",
        CAMERA_SELECT => "*",
        SCREEN_COMMAND_CAMERA_EXTEND_BOUNDS => "LEFT= TOP= RIGHT= BOTTOM=",
        _ when command.ContainsKV(SCREEN_COMMAND_SHAKE_PARAMETER) => "SHAKE * CLEAR FORCE= TIME= DELAY= WAIT=",
        _ when command.ContainsKV(SCREEN_COMMAND_NOISE_PARAMETER) => "NOISE * CLEAR WAIT=",
        _ when command.ContainsKV(SCREEN_COMMAND_MATERIAL_PARAMETER) => "MATERIAL * CLEAR WAIT=",
        _ => "FADEIN FADEOUT SHAKE NOISE MATERIAL COLOR= TIME= EASE= WAIT=",
    };

    /// <summary>
    /// False both for another alias and for a CAMERA without a name, since either leaves the name
    /// null.
    /// </summary>
    public bool TryGetCameraName(StoryEventResources resources, DialogueCommand command, out string? name) =>
        (name = command.EqualsAliasName(CAMERA) ? NameIn(command) : null) is not null;

    /// <summary>The template of a camera that a command names.</summary>
    public bool TryGetCameraNameAndAddress(StoryEventResources resources, DialogueCommand command, out string name, out string address) =>
        resources.TryGetAssetPathByKey(NameIn(command),
            StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.CameraTemplates), out name, out address);

    /// <summary>
    /// The camera to copy is read from the command whatever the alias, and may be null even on
    /// success. An empty name fails as a missing one does, so callers can rely on the name after
    /// true.
    /// </summary>
    public bool TryCopyCameraName(StoryEventResources resources, DialogueCommand command, out string? name, out string? cameraToCopy)
    {
        cameraToCopy = command.ValueForKey(CommonCommandKeys.From);
        name = command.EqualsAliasName(CAMERA_COPY) ? NameIn(command) : null;
        return !string.IsNullOrEmpty(name);
    }

    /// <summary>
    /// Here the alias alone decides: CAMERA_SELECT without a name still gives true with a null
    /// name, and other commands give false with the name filled in.
    /// </summary>
    public bool TrySelectCamera(StoryEventResources resources, DialogueCommand command, out string? name)
    {
        name = NameIn(command);
        return command.EqualsAliasName(CAMERA_SELECT);
    }

    public bool TryCreateCameraBlend(DialogueCommand command, out CustomBlend blend) => TryParse(CAMERA_BLEND, command, out blend);

    public bool TryCreateCameraBlendClear(DialogueCommand command, out CustomBlend blend) => TryParse(CAMERA_BLEND_CLEAR, command, out blend);

    /// <summary>
    /// Settings are parsed only when the alias matches. Playback tries this on commands of other
    /// kinds, and a BLEND value there must not raise the FormatException below.
    /// </summary>
    private static bool TryParse(string word, DialogueCommand command, out CustomBlend blend)
    {
        var isMeant = command.EqualsAliasName(word);
        blend = isMeant ? ParseBlendSettings(command) : default;
        return isMeant;
    }

    /// <summary>
    /// Without BLEND the style is Cut, and a missing FROM or TO becomes an empty string.
    /// CAMERA_BLEND TO=near thus gives a Cut from "" to near.
    /// </summary>
    private static CustomBlend ParseBlendSettings(DialogueCommand command)
    {
        var style = command.ValueForKey("BLEND", nameof(BlendStyle.Cut))!;
        // Case doesn't matter, so cut and CUT are the same; an unknown style throws and lists the
        // names that exist.
        if (!Enum.TryParse<BlendStyle>(style, ignoreCase: true, out var parsed))
            throw new FormatException($"'{style}' is no blend of cameras; there are {string.Join(", ", Enum.GetNames<BlendStyle>())}.");
        return new(command.ValueForKey("FROM") ?? "", command.ValueForKey("TO") ?? "", new(parsed, command.ParseFloatForKey(TIME)));
    }

    /// <summary>
    /// Arguments with a key are passed over wherever they stand: in CAMERA ZOOM=2 near the name is
    /// near.
    /// </summary>
    private static string? NameIn(DialogueCommand command) => command.FindFirstValue(static x => !x.HasKey);
}
