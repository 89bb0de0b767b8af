/*
 * Plays the background command as a routine: it loads what is missing, then lets the scene's
 * background fade. Place goes to the fade as a callback and sets the parallax first, then the
 * remaining words on the frame that shows the picture.
 */
using System.Collections;
using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a place: at once, or with a fade.</summary>
public sealed class BackgroundPlaybackCommandHandler(BackgroundCommandKey key, DialogueScenePlaybackController sceneController, BackgroundCommandLoader loader)
    : PlaybackCommandHandlerBase(key)
{
    public override bool RunCommand(DialogueCommand command, out Routine? routine)
    {
        routine = CommonCommandHandlers.RoutineWaiting(sceneController.StartRoutine(Playback_BACKGROUND(command)), command);
        return true;
    }

    private IEnumerator Playback_BACKGROUND(DialogueCommand command)
    {
        // Must come before the fade, which needs the picture to be loaded.
        yield return loader.LoadMissing(command, Presenter);
        // Place is handed over, not called, so the fade decides at which moment the new placing
        // takes effect.
        yield return sceneController.Background.FadeBackgroundWithCommandRoutine(command, InterruptToken, () => Place(command));
    }

    private void Place(DialogueCommand command)
    {
        // Without readable PARALLAX words the parallax isn't touched. A null in either value means
        // that the command left it out.
        if (key.TryGetParallaxKey(command, out var position, out var scale))
            sceneController.Background.SetBackgroundWithParallax(position, scale);
        SetCommonCommands(command);
    }

    private void SetCommonCommands(DialogueCommand command)
    {
        if (sceneController.DialogueScene is not { BackgroundFrame: { } frame } scene)
            return;
        // Gathers the offsets of all arguments and is added once after the loop, so a word that
        // sets the position can't wipe out an offset written before it.
        var offset = Vector3.Zero;
        foreach (var argument in command.Args)
        {
            // Bare words such as the picture's name have no key and are passed over. Within the
            // loop, key is the argument's word and hides the command key of the constructor.
            if (argument is not { Key: { } key, Value: { } value })
                continue;
            // The first helper that returns true takes the argument and the rest aren't asked, so
            // the order decides who gets a word. The result is dropped: a word that nobody takes
            // is ignored without a message.
            _ = CommonCommandHandlers.SetSceneObjectLayer(frame.SceneObject, key, value)
                || CommonCommandHandlers.SendMessage(frame.SceneObject, key, value)
                || CommonCommandHandlers.SetCustomScale(frame.SceneObject, key, value, x => frame.AdditiveScaleFactor = x)
                || CommonCommandHandlers.SetTransformProperties(frame.SceneObject, scene.Transform, key, value)
                || CommonCommandHandlers.OffsetPosition(frame.SceneObject, key, value, ref offset)
                || SceneObjectWords.SetSortingLayer(frame.SceneObject, key, value)
                || CommonCommandHandlers.SetComponentProperties(frame.SceneObject, key, value)
                || Align(frame, argument);
        }
        frame.Transform.Position += offset;
    }

    /// <summary>
    /// True means that the word was Alignment, even if its value could not be read and the frame
    /// stays where it is.
    /// </summary>
    private static bool Align(DialogueFrame frame, CommandArgs argument)
    {
        if (!argument.EqualsKey(CommonCommandKeys.Alignment))
            return false;
        // Names are tried before numbers. Alignment=0.3 matches no name and ends as
        // SetNormalizedAlignment(0, 0.3), with the first value fixed at 0.
        if (argument.EqualsValue(CommonCommandKeys.Center))
            frame.AlignCenter();
        else if (argument.EqualsValue(CommonCommandKeys.Left))
            frame.AlignLeft();
        else if (argument.EqualsValue(CommonCommandKeys.Right))
            frame.AlignRight();
        else if (argument.TryParseFloat(out var normalized))
            frame.SetNormalizedAlignment(0, normalized);
        return true;
    }
}
