/*
 * Handles the commands that act on the whole picture, from word lists through loading to playback.
 * The key class tells the aliases apart and reads camera names and blends, the loader registers
 * camera templates, noises and materials, and the handler runs the command. RunCommand performs
 * blends, copies and selections at once, and starts routines for cameras and for everything else.
 * Commands to a camera pass through Tell, which also has them remembered so they can be repeated
 * later.
 */
using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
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
    /// Shared by CAMERA and CAMERA_COPY, which both pass their words on to a camera.
    /// </summary>
    private const string CameraWords =
        "ZOOM= DUTCH= TARGET= TARGET_OFFSET*= PRIORITY= CONFINE= START_AT_TARGET= NOISE_AMPLITUDE= NOISE_FREQUENCY= TIME= EASE= ACTIVE= NAME= TAG= " + CommonCommandKeys.PlacingWords;

    public override string CommandName => COMMAND_NAME;

    /// <summary>
    /// Each of these can head a command in place of SCREEN. A new one needs words below and a
    /// branch in the handler.
    /// </summary>
    public override string[] Aliases =>
    [
        FOCUS_ALIAS, PAN_ALIAS_NAME, MOSAIC, CAMERA, CAMERA_COPY, CAMERA_BLEND, CAMERA_BLEND_CLEAR, CAMERA_SELECT, SCREEN_COMMAND_CAMERA_EXTEND_BOUNDS,
    ];

    /// <summary>
    /// Aliases are compared in capitals. The arms with "when" come after them and look at the words
    /// already written: once SHAKE is there, only the words that go with a shake are offered. The
    /// last arm lists the ways to begin.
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

    public bool TryGetCameraName(StoryEventResources resources, DialogueCommand command, out string? name) =>
        (name = command.EqualsAliasName(CAMERA) ? NameIn(command) : null) is not null;

    /// <summary>The template of a camera that a command names.</summary>
    public bool TryGetCameraNameAndAddress(StoryEventResources resources, DialogueCommand command, out string name, out string address) =>
        resources.TryGetAssetPathByKey(NameIn(command), StoryPresets.CreateFunc_GetPresetAddress(resources.StoryPresets.CameraTemplates), out name, out address);

    /// <summary>
    /// True needs both the alias CAMERA_COPY and a name that isn't empty. The camera to copy may be
    /// null even then, when the command has no From.
    /// </summary>
    public bool TryCopyCameraName(StoryEventResources resources, DialogueCommand command, out string? name, out string? cameraToCopy)
    {
        cameraToCopy = command.ValueForKey(CommonCommandKeys.From);
        name = command.EqualsAliasName(CAMERA_COPY) ? NameIn(command) : null;
        return !string.IsNullOrEmpty(name);
    }

    /// <summary>
    /// The alias alone decides. The name is filled in either way, and may be null on true if the
    /// command has no value without a key.
    /// </summary>
    public bool TrySelectCamera(StoryEventResources resources, DialogueCommand command, out string? name)
    {
        name = NameIn(command);
        return command.EqualsAliasName(CAMERA_SELECT);
    }

    /// <summary>
    /// Adding and clearing read the same description, so a blend is cleared by repeating the words
    /// with which it was made.
    /// </summary>
    public bool TryCreateCameraBlend(DialogueCommand command, out CustomBlend blend) => TryParse(CAMERA_BLEND, command, out blend);

    public bool TryCreateCameraBlendClear(DialogueCommand command, out CustomBlend blend) => TryParse(CAMERA_BLEND_CLEAR, command, out blend);

    private static bool TryParse(string word, DialogueCommand command, out CustomBlend blend)
    {
        // Settings are parsed only under the right alias. Otherwise a stray BLEND= in another
        // command could throw from ParseBlendSettings.
        var isMeant = command.EqualsAliasName(word);
        blend = isMeant ? ParseBlendSettings(command) : default;
        return isMeant;
    }

    private static CustomBlend ParseBlendSettings(DialogueCommand command)
    {
        // A command without BLEND means a cut. Upper and lower case don't matter, and an unknown
        // style throws with the list of the known ones.
        var style = command.ValueForKey("BLEND", nameof(BlendStyle.Cut))!;
        if (!Enum.TryParse<BlendStyle>(style, ignoreCase: true, out var parsed))
            throw new FormatException($"'{style}' is no blend of cameras; there are {string.Join(", ", Enum.GetNames<BlendStyle>())}.");
        // A missing FROM or TO becomes an empty name. "FROM=A TO=B BLEND=cut TIME=2" gives a blend
        // from A to B with the style Cut and the time 2.
        return new(command.ValueForKey("FROM") ?? "", command.ValueForKey("TO") ?? "", new(parsed, command.ParseFloatForKey(TIME)));
    }

    /// <summary>
    /// The first value without a key, or null. For the camera commands that is the camera's name.
    /// </summary>
    private static string? NameIn(DialogueCommand command) => command.FindFirstValue(static x => !x.HasKey);
}

/// <summary>Cameras, and how the whole picture trembles and looks.</summary>
public sealed class ScreenCommandLoader(ScreenCommandKey key) : StoryCommandAssetProviderBase<ScreenCommandKey>(key)
{
    public override void CollectAsset(StoryEventResources resources, string node, DialogueCommand command, List<AssetInfo>? assetsCollected)
    {
        // Selecting a camera brings in no asset, so its name must not reach the template lookup
        // below.
        if (command.EqualsAliasName(ScreenCommandKey.CAMERA_SELECT))
            return;
        // This lookup doesn't ask for the alias. Whatever command has a first bare value that
        // leads to a camera template registers that template and is done.
        if (key.TryGetCameraNameAndAddress(resources, command, out var name, out var address))
        {
            resources.AddAssetPath<SceneObject>(name, address, assetsCollected);
            return;
        }
        // Past the cameras, only SCREEN itself has assets to collect.
        if (!command.EqualsAliasName(ScreenCommandKey.COMMAND_NAME))
            return;
        var presets = resources.StoryPresets;
        // At most one of the two is collected, and NOISE wins over MATERIAL. The type argument
        // must fit the word, as each has presets and an asset type of its own.
        if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER))
            Collect<NoiseProfile>(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER, StoryPresets.CreateFunc_GetPresetAddress(presets.ScreenNoises));
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER))
            Collect<Material>(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER, StoryPresets.CreateFunc_GetPresetAddress(presets.ScreenMaterials));

        void Collect<T>(string word, Func<string, string?> preset)
        {
            // In "SCREEN NOISE Storm" the word NOISE is at 0, the search goes on from 1 and finds
            // Storm. A name that leads to no path registers nothing.
            if (resources.TryGetAssetPathByKey(ValueAfter(command, word), preset, out var asset, out var path))
                resources.AddAssetPath<T>(asset, path, assetsCollected);
        }
    }

    /// <summary>The first value without a key behind a word.</summary>
    internal static string? ValueAfter(DialogueCommand command, string word) =>
        command.IndexOfKeyOrValue(word) is >= 0 and var at && command.FindIndex(at + 1, static x => !x.HasKey) is >= 0 and var found ? command.Args[found].Value : null;
}

/// <summary>Everything that acts on the whole picture: focus, pan, shakes, fades, mosaics and cameras.</summary>
public sealed class ScreenPlaybackCommandHandler(ScreenCommandKey key, ScreenCommandLoader loader, DialogueScenePlaybackController sceneController, IMessenger messenger)
    : PlaybackCommandHandlerBase(key)
{
    public DialogueScenePlaybackController SceneController => sceneController;
    public IMessenger Messenger => messenger;

    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        // Stays null for blends and for selecting a camera, which are finished when this method
        // returns.
        routine = null;
        // Each test goes by the alias, and the key's Try methods fill the variables for their own
        // branch. What none of them takes goes to ScreenRoutine, so an alias with a branch of its
        // own must be tested before the end of the chain.
        if (command.EqualsAliasName(ScreenCommandKey.CAMERA))
            routine = CommonCommandHandlers.RoutineWaiting(sceneController.StartRoutine(CameraRoutine(command)), command);
        else if (key.TryCreateCameraBlend(command, out var blend))
            sceneController.Cameras.CreateCameraBlend(blend);
        else if (key.TryCreateCameraBlendClear(command, out blend))
            sceneController.Cameras.RemoveCameraBlend(blend);
        else if (key.TryCopyCameraName(Resources, command, out var name, out var cameraToCopy))
            routine = Tell(sceneController.Cameras.CopyCamera(name!, cameraToCopy, command.ValueForKey("priority")), command);
        else if (key.TrySelectCamera(Resources, command, out name))
            sceneController.ObjectsManager.SelectCamera(name);
        else
            routine = CommonCommandHandlers.RoutineWaiting(sceneController.StartRoutine(ScreenRoutine(command)), command);
        return true;
    }

    private IEnumerator CameraRoutine(DialogueCommand command)
    {
        var name = command.FindFirstValue(static x => !x.HasKey);
        // Comes before the search for the camera, so that a camera isn't loaded just to be
        // destroyed.
        if (command.ContainsValue(CommonCommandKeys.DESTROY_NAME))
        {
            sceneController.Cameras.DestroyCamera(name);
            yield break;
        }
        // Without a name the command goes to the active camera, with one to that camera.
        var camera = name is null ? sceneController.Cameras.ActiveCamera : sceneController.Cameras.GetCamera(name);
        if (camera is null && name is not null)
        {
            // Only a named camera can be loaded. It is asked for again afterwards, and if it still
            // isn't there, Tell gets null and does nothing.
            yield return sceneController.Cameras.LoadAndInstantiateCameraAsync(loader, command);
            camera = sceneController.Cameras.GetCamera(name);
        }
        yield return Tell(camera, command);
    }

    private Routine? Tell(IDialogueCamera? camera, DialogueCommand command)
    {
        // Covers a missing camera as well as one that takes no commands. Null tells the caller
        // that there is nothing to wait for.
        if (camera is not IDialogueSceneObjectCommandReceiver receiver)
            return null;
        var context = new RunDialogueCommandContext(Key, command, Presenter);
        // The receiver may leave a routine in the context, so context.Routine has a meaning only
        // after this call.
        receiver.OnCommandReceived(context);
        // Who comes back to this moment finds the camera where it went.
        var arrived = new DialogueCommand(command.KeyName, command.Alias, command.Args.FindAll(static x => !x.EqualsKey(ScreenCommandKey.TIME)));
        // The replay gets a command without TIME, in a new argument list, so the one being played
        // keeps its own. It goes through Tell again, looks up the camera on the object it is
        // handed, and is remembered anew there.
        sceneController.ObjectsManager.Remember(camera.SceneObject, x => Tell(x.GetComponent<IDialogueCamera>(), arrived));
        return context.Routine;
    }

    private IEnumerator ScreenRoutine(DialogueCommand command)
    {
        // Parsed once for the branches that use it, the pan and the fade.
        var easing = Maths.Easing.ParseEasingFunction(command.ValueForKey(ScreenCommandKey.EASE));
        // Ends here because FOCUS has words such as LEFT and CLEAR that concern nothing further
        // down.
        if (command.EqualsAliasName(ScreenCommandKey.FOCUS_ALIAS))
        {
            Focus(command);
            yield break;
        }
        // These aliases don't end the routine. The checks after them go by words and not by the
        // alias, so they run for these commands too, once a pan has been waited for.
        if (command.EqualsAliasName(ScreenCommandKey.SCREEN_COMMAND_CAMERA_EXTEND_BOUNDS))
            sceneController.Cameras.CameraExtendBounds(new(SideOf(CommonCommandKeys.Left), SideOf(CommonCommandKeys.Top), SideOf(CommonCommandKeys.Right), SideOf(CommonCommandKeys.Bottom)));
        else if (command.EqualsAliasName(ScreenCommandKey.MOSAIC))
            Mosaic(command);
        else if (command.EqualsAliasName(ScreenCommandKey.PAN_ALIAS_NAME))
            yield return sceneController.Cameras.Pan(command.ParseFloatAt(0), command.ParseFloatForKey(ScreenCommandKey.TIME, 1), easing);

        // The material's name is the second argument, hence the count. If SetScreenMaterial
        // returns false, the routine goes on to the other effects.
        if (command.Args.Count >= 2 && command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER) && sceneController.Picture.SetScreenMaterial(command.ValueAt(1)))
            yield break;
        // The routine waits for the noise, while a shake or a fade below is only set going.
        if (command.Args.Count >= 2 && command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER))
            yield return sceneController.Cameras.ScreenNoiseWithCommandParameters(command.Args, InterruptToken);
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_SHAKE_PARAMETER))
            Shake(command);
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_FADE_IN) || command.ContainsKV(ScreenCommandKey.SCREEN_FADE_OUT))
            Playback_SCREEN_FADE(command, easing);

        // Sides are read as whole numbers and then widened to float.
        float SideOf(string side) => command.ParseIntForKey(side);
    }

    private void Focus(DialogueCommand command)
    {
        // Matters for clearing and for new weights; locking doesn't take it.
        var instant = command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_FOCUS_INSTANT_PARAMETER);
        // LOCK wins over CLEAR, and both win over the weights, which are then not read.
        if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_FOCUS_LOCK_PARAMETER))
            sceneController.Focus.FocusLockOverride();
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_FOCUS_CLEAR_PARAMETER))
            sceneController.Focus.ClearFocusOverride(instant);
        else
        {
            sceneController.Focus.FocusOverride(
                WeightOf(ScreenCommandKey.SCREEN_COMMAND_FOCUS_LEFT_PARAMETER),
                WeightOf(ScreenCommandKey.SCREEN_COMMAND_FOCUS_CENTER_PARAMETER),
                WeightOf(ScreenCommandKey.SCREEN_COMMAND_FOCUS_RIGHT_PARAMETER),
                instant);
        }

        // A slot that isn't named weighs 0, a bare one 1, and one with a number that number:
        // "FOCUS LEFT=0.5 RIGHT" gives 0.5, 0 and 1.
        float WeightOf(string slot) => command.ContainsKV(slot) ? command.ParseFloatForKey(slot, 1) : 0;
    }

    private void Mosaic(DialogueCommand command)
    {
        // The mosaic belongs to the view that shows the lines, not to the scene. If that view is
        // no component or has no controller below it, the command does nothing.
        if ((Presenter.LineView as Component)?.GetComponentInChildren<MosaicCensorController>() is not { } controller)
            return;
        if (command.ContainsValue(CommonCommandKeys.CLEAR))
        {
            controller.ClearMosaic();
            return;
        }
        // Shown first, and only then is Mosaic read, which may still be null; without it there is
        // nothing to place.
        controller.ShowMosaic();
        if (controller.Mosaic is not { } mosaic)
            return;
        foreach (var argument in command.Args)
        {
            // Only arguments with both key and value can place the mosaic. No scene transform is
            // passed, unlike for backgrounds and objects.
            if (argument is { Key: { } word, Value: { } value })
                CommonCommandHandlers.SetTransformProperties(mosaic.SceneObject, null, word, value);
        }
    }

    private void Shake(DialogueCommand command)
    {
        // The second argument, behind SHAKE: in "SCREEN SHAKE Quake" it is Quake.
        var name = command.ValueAt(1);
        if (command.ContainsValue(CommonCommandKeys.CLEAR))
            sceneController.Cameras.StopScreenShake(name);
        else
        {
            // The force is 1 unless given. A missing TIME or DELAY is passed on as null, so
            // ScreenShake can tell it from a time of 0.
            sceneController.Cameras.ScreenShake(name, command.ParseFloatForKey("FORCE", 1),
                command.NullableFloatForKey(ScreenCommandKey.TIME), command.NullableFloatForKey(ScreenCommandKey.DElAY));
        }
    }

    /// <summary>FADEIN covers the screen, FADEOUT uncovers it.</summary>
    private void Playback_SCREEN_FADE(DialogueCommand command, Maths.Easing.EasingFunction? easing)
    {
        // Null tells ScreenFade that the command named no colour, which is not the same as asking
        // for black.
        Color? color = command.ContainsKey(ScreenCommandKey.SCREEN_FADE_COLOR) ? command.ParseColorForKey(ScreenCommandKey.SCREEN_FADE_COLOR, Color.Black) : null;
        // If a command has both words, FADEIN decides and the screen is covered. Without TIME the
        // fade gets a time of 1.
        sceneController.Picture.ScreenFade(command.ContainsKV(ScreenCommandKey.SCREEN_FADE_IN), color, command.ParseFloatForKey(ScreenCommandKey.TIME, 1), easing);
    }
}
