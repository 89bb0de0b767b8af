/*
 * Plays screen commands by turning each into calls on the scene controller's cameras, focus and
 * picture. RunCommand picks the branch: blends and selection act at once, CAMERA and the remaining
 * forms run as routines, and a copied camera goes straight to Tell. Tell passes a command on to a
 * camera and records it with the objects manager, so the camera's state can be brought back later.
 */
using System.Collections;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Everything that acts on the whole picture: focus, pan, shakes, fades, mosaics and cameras.</summary>
public sealed class ScreenPlaybackCommandHandler(
    ScreenCommandKey key, ScreenCommandLoader loader, DialogueScenePlaybackController sceneController, IMessenger messenger)
    : PlaybackCommandHandlerBase(key)
{
    public DialogueScenePlaybackController SceneController => sceneController;
    public IMessenger Messenger => messenger;

    /// <summary>
    /// The routine stays null where the work is done at once, as for blends and selection. The last
    /// branch takes whatever the others refuse, so a new alias with its own branch has to be tested
    /// before it.
    /// </summary>
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = null;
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

    /// <summary>
    /// The name is the first value without a key, so it must stand before DESTROY: CAMERA near
    /// DESTROY removes near.
    /// </summary>
    private IEnumerator CameraRoutine(DialogueCommand command)
    {
        var name = command.FindFirstValue(static x => !x.HasKey);
        if (command.ContainsValue(CommonCommandKeys.DESTROY_NAME))
        {
            sceneController.Cameras.DestroyCamera(name);
            yield break;
        }
        // Without a name the command goes to the active camera; only a named camera that doesn't
        // exist yet is loaded.
        var camera = name is null ? sceneController.Cameras.ActiveCamera : sceneController.Cameras.GetCamera(name);
        if (camera is null && name is not null)
        {
            yield return sceneController.Cameras.LoadAndInstantiateCameraAsync(loader, command);
            // Asked for again because loading returns no camera here. If there is still none, Tell
            // does nothing.
            camera = sceneController.Cameras.GetCamera(name);
        }
        yield return Tell(camera, command);
    }

    /// <summary>
    /// The receiver may leave a routine in the context, which is returned so that the caller can
    /// wait for it. A null camera, or one that takes no commands, gives null and nothing is
    /// remembered.
    /// </summary>
    private Routine? Tell(IDialogueCamera? camera, DialogueCommand command)
    {
        if (camera is not IDialogueSceneObjectCommandReceiver receiver)
            return null;
        var context = new RunDialogueCommandContext(Key, command, Presenter);
        receiver.OnCommandReceived(context);
        // Who comes back to this moment finds the camera where it went.
        var arrived = new DialogueCommand(command.KeyName, command.Alias, command.Args.FindAll(static x => !x.EqualsKey(ScreenCommandKey.TIME)));
        // The action finds the camera on the object it is handed rather than holding on to this
        // one. It runs through Tell, so replaying remembers the command again. CAMERA near ZOOM=2
        // TIME=3 is kept as near ZOOM=2.
        sceneController.ObjectsManager.Remember(camera.SceneObject, x => Tell(x.GetComponent<IDialogueCamera>(), arrived));
        return context.Routine;
    }

    /// <summary>
    /// Focus and a material that was set end the routine early. Bounds, mosaic and pan don't: they
    /// go on to the checks for MATERIAL, NOISE, SHAKE and fades, which look only at the words and
    /// not at the alias.
    /// </summary>
    private IEnumerator ScreenRoutine(DialogueCommand command)
    {
        var easing = Maths.Easing.ParseEasingFunction(command.ValueForKey(ScreenCommandKey.EASE));
        if (command.EqualsAliasName(ScreenCommandKey.FOCUS_ALIAS))
        {
            Focus(command);
            yield break;
        }
        if (command.EqualsAliasName(ScreenCommandKey.SCREEN_COMMAND_CAMERA_EXTEND_BOUNDS))
            sceneController.Cameras.CameraExtendBounds(new(SideOf(CommonCommandKeys.Left), SideOf(CommonCommandKeys.Top),
                SideOf(CommonCommandKeys.Right), SideOf(CommonCommandKeys.Bottom)));
        else if (command.EqualsAliasName(ScreenCommandKey.MOSAIC))
            Mosaic(command);
        else if (command.EqualsAliasName(ScreenCommandKey.PAN_ALIAS_NAME))
            yield return sceneController.Cameras.Pan(command.ParseFloatAt(0), command.ParseFloatForKey(ScreenCommandKey.TIME, 1), easing);

        // The count guards the read at index 1, since index 0 holds MATERIAL itself. When the
        // material isn't set, the checks below still run.
        if (command.Args.Count >= 2 && command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_MATERIAL_PARAMETER)
            && sceneController.Picture.SetScreenMaterial(command.ValueAt(1)))
        {
            yield break;
        }
        if (command.Args.Count >= 2 && command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER))
            yield return sceneController.Cameras.ScreenNoiseWithCommandParameters(command.Args, InterruptToken);
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_SHAKE_PARAMETER))
            Shake(command);
        else if (command.ContainsKV(ScreenCommandKey.SCREEN_FADE_IN) || command.ContainsKV(ScreenCommandKey.SCREEN_FADE_OUT))
            Playback_SCREEN_FADE(command, easing);

        float SideOf(string side) => command.ParseIntForKey(side);
    }

    /// <summary>
    /// LOCK wins over CLEAR, and both win over the weights of the slots.
    /// </summary>
    private void Focus(DialogueCommand command)
    {
        var instant = command.ContainsKV(ScreenCommandKey.SCREEN_COMMAND_FOCUS_INSTANT_PARAMETER);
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

        // A slot that isn't named weighs 0 and a bare word weighs 1, so FOCUS LEFT=0.5 RIGHT gives
        // 0.5, 0 and 1.
        float WeightOf(string slot) => command.ContainsKV(slot) ? command.ParseFloatForKey(slot, 1) : 0;
    }

    private void Mosaic(DialogueCommand command)
    {
        // The controller is looked for beneath the line view. A view that isn't a component, or
        // has no such controller, makes the command do nothing.
        if ((Presenter.LineView as Component)?.GetComponentInChildren<MosaicCensorController>() is not { } controller)
            return;
        if (command.ContainsValue(CommonCommandKeys.CLEAR))
        {
            controller.ClearMosaic();
            return;
        }
        // Shown before its Mosaic is read, which may still be null afterwards; then there is
        // nothing to place.
        controller.ShowMosaic();
        if (controller.Mosaic is not { } mosaic)
            return;
        foreach (var argument in command.Args)
        {
            // Bare words carry no property, so only arguments with both key and value are applied,
            // in the order written.
            if (argument is { Key: { } word, Value: { } value })
                CommonCommandHandlers.SetTransformProperties(mosaic.SceneObject, null, word, value);
        }
    }

    private void Shake(DialogueCommand command)
    {
        // Index 0 holds SHAKE, so the name comes next: SCREEN SHAKE soft CLEAR stops soft.
        var name = command.ValueAt(1);
        if (command.ContainsValue(CommonCommandKeys.CLEAR))
            sceneController.Cameras.StopScreenShake(name);
        else
        {
            // FORCE falls back to 1 here, while a missing TIME or DELAY is passed on as null for
            // ScreenShake to settle.
            sceneController.Cameras.ScreenShake(name, command.ParseFloatForKey("FORCE", 1),
                command.NullableFloatForKey(ScreenCommandKey.TIME), command.NullableFloatForKey(ScreenCommandKey.DElAY));
        }
    }

    /// <summary>FADEIN covers the screen, FADEOUT uncovers it.</summary>
    private void Playback_SCREEN_FADE(DialogueCommand command, Maths.Easing.EasingFunction? easing)
    {
        // Null means that no COLOR was written, which ScreenFade can tell apart from a black that
        // was asked for.
        Color? color = command.ContainsKey(ScreenCommandKey.SCREEN_FADE_COLOR)
            ? command.ParseColorForKey(ScreenCommandKey.SCREEN_FADE_COLOR, Color.Black) : null;
        // If both words are present, FADEIN wins. ScreenFades assumes the same 1 second for a
        // missing TIME, so change the two together.
        sceneController.Picture.ScreenFade(command.ContainsKV(ScreenCommandKey.SCREEN_FADE_IN), color,
            command.ParseFloatForKey(ScreenCommandKey.TIME, 1), easing);
    }
}
