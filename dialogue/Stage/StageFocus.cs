using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Where the camera of a stage looks: at the actors, or where a script points it.</summary>
public sealed class StageFocus(DialogueScenePlaybackController stage)
{
    private readonly PlaybackValue<Vector3?> cameraFocusOverride = new("cameraFocusOverride", null);

    /// <summary>Weights of the left, center and right place while a script holds the camera. Going back in the story leaves them.</summary>
    public Vector3? CameraFocusOverride { get => cameraFocusOverride.Value; set => cameraFocusOverride.Value = value; }

    /// <summary>Follows the actors on stage, and the speaker a little more.</summary>
    public void SetAutoCameraFocus()
    {
        var weights = new Vector3(0, 1, 0);
        var cast = stage.Cast;
        if (!cast.Actors.Exists(StageArrangement.IsInCloseUp))
        {
            foreach (var actor in cast.Actors)
                weights += WeightOf(actor);
            if (stage.Presenter.Live()?.CurrentLine is { DontSpeak: false } line)
            {
                if (cast.TryGetOrCreateActor<DialogueActor>(line, out var speaker))
                    weights += WeightOf(speaker);
                foreach (var name in line.Speakers ?? [])
                {
                    if (name != speaker?.ActorKeyName && cast.TryGetActor<DialogueActor>(name, out var other))
                        weights += WeightOf(other);
                }
            }
        }
        stage.Scene.SetFocusWeights(weights.X, weights.Y, weights.Z);

        static Vector3 WeightOf(DialogueActor actor) => actor.DialogueTransform is not { Destination: { Cleared: false } place } ? default : place.Slot switch
        {
            DialoguePositionSlot.Left => Vector3.UnitX,
            DialoguePositionSlot.Center => Vector3.UnitY,
            DialoguePositionSlot.Right => Vector3.UnitZ,
            _ => default,
        };
    }

    /// <summary>Holds the camera here, regardless of who speaks.</summary>
    public void FocusOverride(float left, float center, float right, bool instant)
    {
        CameraFocusOverride = new(left, center, right);
        stage.Scene.SetFocusWeights(left, center, right);
        if (instant)
            stage.Scene.InstantCameraStateInvalidation();
    }

    /// <summary>Holds the camera where it looks now.</summary>
    public void FocusLockOverride()
    {
        var (left, center, right) = stage.Scene.GetFocusWeights();
        CameraFocusOverride = new(left, center, right);
    }

    public void ClearFocusOverride(bool instant)
    {
        CameraFocusOverride = null;
        SetAutoCameraFocus();
        if (instant)
            stage.Scene.InstantCameraStateInvalidation();
    }

    /// <summary>For a new line.</summary>
    internal void Update()
    {
        if (CameraFocusOverride is { } focus)
            stage.Scene.SetFocusWeights(focus.X, focus.Y, focus.Z);
        else
            SetAutoCameraFocus();
    }
}
