/*
 * Camera requests from the story end up here: lookups and copies go to the stage's objects
 * manager, while blends, shakes and trembling go to the scene. A tremble passes through
 * ScreenNoiseWithCommandParameters, which records its goal and starts ScreenNoiseScalorRoutine to
 * reach it gradually. The recorded goal goes into snapshots, and UpdateNoiseFromSnapshot applies
 * it to the scene once the values have been read back. Pan moves the default camera's composer on
 * its own and settles between overlapping calls with a counter.
 */
using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>The cameras of a stage: makes and finds them, and lets the picture pan, tremble and shake.</summary>
public sealed class StageCameras(DialogueScenePlaybackController stage)
{
    /// <summary>
    /// In seconds, for a knock whose command gives no duration.
    /// </summary>
    private const float UsualShake = 0.2f;

    /// <summary>
    /// Holds the strength that a change is heading for, not the one reached so far, so a snapshot
    /// taken halfway restores the finished state.
    /// </summary>
    private readonly FloatPlaybackValue noiseScalor = new("noiseScalor", 1);
    private readonly PlaybackValue<NoiseProfile?> noiseSettings = new("noiseSettings", null);

    /// <summary>The running change of the noise. The next one replaces it.</summary>
    private Routine? noise;
    /// <summary>
    /// Number of the latest pan. A running pan compares its own number with this to learn that a
    /// newer one has taken over.
    /// </summary>
    private int pans;
    /// <summary>
    /// Horizontal damping from before the first of several overlapping pans; null while no pan
    /// runs.
    /// </summary>
    private float? dampingBeforePan;

    /// <summary>Profiles for a trembling camera beside those that the story has loaded.</summary>
    public Dictionary<string, NoiseProfile> ScreenNoiseSettings { get; } = [];

    public IDialogueCamera? ActiveCamera => stage.DialogueScene?.MainCameraBrain?.Next?.GetComponent<IDialogueCamera>();
    public IDialogueCamera? DefaultVirtualCamera => stage.DialogueScene?.DefaultVirtualCamera?.GetComponent<IDialogueCamera>();

    /// <summary>
    /// The stage's recorder writes and reads the values in this order, so a change of order changes
    /// the layout of its snapshots.
    /// </summary>
    internal IPlaybackValue[] Recorded => [noiseSettings, noiseScalor];

    private DialogueScene Scene => stage.Scene;

    public IDialogueCamera? GetCamera(string? name) => stage.ObjectsManager.GetCamera(name);

    public IDialogueCamera? GetCameraOrDefault(string? name) => stage.ObjectsManager.GetCameraOrDefault(name);

    /// <summary>
    /// The key matters only when no camera of this name exists; one that is found is returned as it
    /// is.
    /// </summary>
    public IDialogueCamera? GetOrCreateCamera(string name, string? asKey) =>
        GetCamera(name) ?? stage.ObjectsManager.InstantiateComponent<IDialogueCamera>(name, asKey);

    public bool DestroyCamera(string? name) => stage.ObjectsManager.DestroyObject(name);

    public IDialogueCamera? CopyCamera(string name, string? cameraToCopy, string? priorityType) =>
        stage.ObjectsManager.CopyCamera(name, cameraToCopy, priorityType);

    public async Task<IDialogueCamera?> LoadAndInstantiateCameraAsync(ScreenCommandLoader loader, DialogueCommand command)
    {
        var presenter = stage.Presenter!;
        if (!loader.Key.TryGetCameraNameAndAddress(presenter.Resources, command, out var name, out var address))
            return null;
        // The loading display lasts just as long as the await and is gone before the object is
        // created.
        using (presenter.ShowLoadingAssets())
            await presenter.Resources.LoadSingleMissingAssetAsync(name, address, typeof(SceneObject));
        return stage.ObjectsManager.InstantiateObject(name, name)?.GetComponent<IDialogueCamera>();
    }

    public void CreateCameraBlend(CustomBlend blend) => Scene.CreateCameraBlend(blend);

    public void RemoveCameraBlend(CustomBlend blend) => Scene.RemoveCameraBlend(blend);

    /// <summary>Lets cameras see farther on each side, in pixels.</summary>
    public void CameraExtendBounds(Insets offset) => Scene.ExtendCameraBoundaryOffset = offset;

    public void ScreenShake(string? shakeName, float force, float? duration, float? delay)
    {
        // Null, zero and negative delays shake at once, without a routine.
        if (delay is > 0 and var seconds)
            stage.StartRoutine(ShakeAfter(seconds, shakeName, force, duration));
        else
            Shake(shakeName, force, duration);
    }

    /// <summary>Ends a shake that lasts. A single knock can't be stopped.</summary>
    public void StopScreenShake(string? shakeName)
    {
        // A name that belongs to no camera noise is passed over silently.
        if (Scene.TryGetCameraNoiseByName(shakeName, out var camera))
            Scene.StopShakeNoise(camera);
    }

    public void SetScreenNoiseSettings(string key, NoiseProfile profile) => ScreenNoiseSettings[key] = profile;

    /// <summary>`NOISE Ship 1 2`: a profile, its strength, and the seconds until it is reached. CLEAR ends it.</summary>
    public IEnumerator ScreenNoiseWithCommandParameters(List<CommandArgs> arguments, RoutineCancellationToken token)
    {
        var start = arguments.IndexOfKeyOrValue(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER) + 1;
        // For `NOISE Ship 1 2` this leaves Ship, 1 and 2. CLEAR is taken out wherever it stands,
        // so it never counts as a profile or a number.
        var values = arguments.Skip(start).Where(static x => !x.HasKey && !x.EqualsValue(CommonCommandKeys.CLEAR)).Select(static x => x.Value).ToList();
        var clear = arguments.ContainsKV(CommonCommandKeys.CLEAR);
        var profile = Scene.Noise?.Profile;
        // A first value that isn't a number names a profile and is removed, so strength and
        // seconds move to places 0 and 1. With `NOISE 0.5 2` nothing is removed, and the profile
        // in use stays while its strength goes to 0.5 in 2 seconds.
        if (values.Count > 0 && !CommandArgs.TryParseFloat(values[0], out _))
        {
            var name = values[0]!;
            values.RemoveAt(0);
            if ((ScreenNoiseSettings.GetValueOrDefault(name) ?? stage.Presenter!.Resources.GetAssetOrDefault<NoiseProfile>(name)) is not { } named)
            {
                stage.Presenter!.LogWarning($"The camera's noise '{name}' is not loaded; name it in the presets ScreenNoises.");
                yield break;
            }
            profile = named;
        }

        // Without numbers, the strength goes to 1, or to 0 with CLEAR, within one second.
        var amplitude = CommandArgs.ParseFloatDefault(values.ElementAtOrDefault(0), clear ? 0 : 1);
        var duration = CommandArgs.ParseFloatDefault(values.ElementAtOrDefault(1), 1);
        // Recorded before the change starts. On CLEAR the scene itself keeps its profile until the
        // strength has run down, otherwise the trembling would break off.
        noiseSettings.Value = clear ? null : profile;
        noiseScalor.Value = amplitude;
        if (!clear)
        {
            // A camera that stood still begins to tremble softly.
            if (Scene.Noise?.Profile is null)
                Scene.SetNoiseScalor(0);
            Scene.SetNoiseSettings(profile);
        }
        // Passing the field by reference lets this change replace the one still running, so two
        // never pull at the strength together.
        stage.StartRoutine(ScreenNoiseScalorRoutine(amplitude, duration, clear, token), ref noise);
    }

    public IEnumerator ScreenNoiseScalorRoutine(float noiseScalor, float duration, bool clearNoise, RoutineCancellationToken token)
    {
        // Starts from the strength the scene has now, so a change that replaces another goes on
        // from where that one stopped.
        yield return RoutineAnimations.LinearTween(Scene.SetNoiseScalor, Scene.GetNoiseScalor(), noiseScalor, duration, token: token);
        Scene.SetNoiseScalor(noiseScalor);
        if (clearNoise)
            Scene.ClearNoiseSettings();
    }

    /// <summary>
    /// Moves the picture to the side: -1 is a whole screen to the left, 1 to the right, as far as the background reaches. The next call replaces a running one.
    /// </summary>
    public IEnumerator Pan(float value, float time, Maths.Easing.EasingFunction? easing)
    {
        if (Scene.DefaultVirtualCamera is not { } camera || camera.GetComponent<PositionComposer>() is not { } composer)
            yield break;
        // From here on, older pans no longer own the picture: their steps write back the position
        // they find, and they leave without restoring the damping.
        var mine = ++pans;
        // Only the first of overlapping pans stores the damping. A later one would find the 0 set
        // below and make it permanent.
        dampingBeforePan ??= composer.Damping.X;
        composer.Damping = composer.Damping with { X = 0 };
        try
        {
            if (time > 0)
            {
                // Beyond this range the camera would stand at the edge long before its time.
                var (least, most) = PanRangeOf(camera);
                // The sign turns because the followed object moves against the picture: to look
                // right, it must stand further left on the screen. With a range of -0.125 to
                // 0.125, a value of 1 runs to -0.125 over the whole time.
                yield return RoutineAnimations.LinearTween(
                    x => composer.ScreenPosition = composer.ScreenPosition with { X = mine == pans ? x : composer.ScreenPosition.X },
                    Math.Clamp(composer.ScreenPosition.X, least, most), Math.Clamp(-value, least, most), time, easing is null ? null : new(easing));
            }
            if (mine != pans)
                yield break;
            // Sets the full value, not the clamped one, and is the only step when the time is zero
            // or less.
            composer.ScreenPosition = composer.ScreenPosition with { X = -value };
            // Leaves one frame with the damping still at zero, so the camera can take the last
            // position without lagging behind.
            yield return null;
        }
        finally
        {
            // Runs also when the routine is disposed early. Only the latest pan gives the damping
            // back, and clearing the field lets the next pan store it afresh.
            if (mine == pans && dampingBeforePan is { } damping)
            {
                composer.Damping = composer.Damping with { X = damping };
                dampingBeforePan = null;
            }
        }
    }

    /// <summary>
    /// Takes over what the scene shows at present as the recorded state, without changing the
    /// scene.
    /// </summary>
    internal void TakeNoiseOfScene() => (noiseSettings.Value, noiseScalor.Value) = (Scene.Noise?.Profile, Scene.GetNoiseScalor());

    internal void UpdateNoiseFromSnapshot()
    {
        Scene.SetNoiseSettings(noiseSettings.Value);
        Scene.SetNoiseScalor(noiseScalor.Value);
    }

    /// <summary>Between which positions on the screen the followed object can be before the background ends.</summary>
    private (float Least, float Most) PanRangeOf(VirtualCamera camera)
    {
        // Half the visible width in world units. With a size of 5 and an aspect of 1.6 it is 8; a
        // background reaching 10 to each side leaves room for 2, so a target at 0 may stand
        // between -2/16 and 2/16, or -0.125 and 0.125.
        var half = camera.State.Lens.OrthographicSize * camera.State.Lens.Aspect;
        // A background narrower than the view gives no room instead of a negative one, so the
        // lower limit can't exceed the upper, which Math.Clamp would reject with an exception.
        var room = Math.Max(0, Scene.GetConfinerBounds().Extents.X - half);
        var target = camera.Follow is { } followed ? Scene.Transform.InverseTransformPoint(followed.Position).X : 0;
        return ((target - room) / (2 * half), (target + room) / (2 * half));
    }

    private IEnumerator ShakeAfter(float delay, string? shakeName, float force, float? duration)
    {
        yield return Pause.Seconds(delay);
        Shake(shakeName, force, duration);
    }

    private void Shake(string? shakeName, float force, float? duration)
    {
        // Impulses are tried first, so one that shares its name with a camera noise wins. The
        // usual duration applies to impulses alone; a noise receives the null itself.
        if (Scene.TryGetCameraImpulseByName(shakeName, out var impulse))
        {
            impulse.ImpulseDuration = duration ?? UsualShake;
            impulse.Generate(force);
        }
        else if (Scene.TryGetCameraNoiseByName(shakeName, out var camera))
            Scene.StartShakeNoise(camera, force, duration);
        else
            stage.Presenter.Live()?.LogWarning($"The stage has no shake '{shakeName}'.");
    }
}
