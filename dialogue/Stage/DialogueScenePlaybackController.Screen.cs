using System.Collections;
using Brindle;
using CommunityToolkit.Mvvm.Messaging;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialogueScenePlaybackController
{
    private const float UsualFade = 0.5f;
    private const float UsualShake = 0.2f;

    public SpriteRenderer? BackgroundSprite => DialogueScene?.BackgroundRenderer;

    /// <summary>Profiles for a trembling camera beside those that the story has loaded.</summary>
    public Dictionary<string, NoiseProfile> ScreenNoiseSettings { get; } = [];

    public IDialogueCamera? ActiveCamera => DialogueScene?.MainCameraBrain?.Next?.GetComponent<IDialogueCamera>();
    public IDialogueCamera? DefaultVirtualCamera => DialogueScene?.DefaultVirtualCamera?.GetComponent<IDialogueCamera>();

    public void SetBackgroundSprite(string? backgroundName)
    {
        if (string.IsNullOrEmpty(backgroundName))
            return;
        if (GetBackground(backgroundName) is not { } sprite)
        {
            LogWarning($"The background '{backgroundName}' is not loaded; the place stays.");
            return;
        }
        Background = sprite;
        Scene.SetBackgroundSprite(sprite);
        BackgroundOpacity = Scene.GetBackgroundAlpha();
    }

    public void SetBackgroundOpacity(float alpha)
    {
        BackgroundOpacity = alpha;
        Scene.SetBackgroundAlpha(alpha);
    }

    public static bool CanFadeBackgroundSprite(List<CommandArgs> arguments) => arguments.ContainsKV("in") || arguments.ContainsKV("out") || arguments.ContainsKV("crossfade");

    /// <summary>Puts the place of the present change there, unless it is there. Whatever follows finds it so.</summary>
    private Action? arrive;
    private int backgroundChanges;

    /// <summary>Shows the named place at once, or as "in", "out" or "crossfade" say, with the seconds behind the word. A later change ends one that is under way.</summary>
    /// <param name="place">Says how the new place lies, when it is there.</param>
    public IEnumerator FadeBackgroundWithCommandRoutine(DialogueCommand command, RoutineCancellationToken token, Action? place = null)
    {
        _ = token;
        EndBackgroundChange();
        var (name, mine) = (command.FindFirstValue(static x => !x.HasKey), ++backgroundChanges);
        if (!CanFadeBackgroundSprite(command.Args))
        {
            SetBackgroundSprite(name);
            place?.Invoke();
            SetBackgroundOpacity(1);
        }
        else if (command.ContainsKV("in"))
        {
            var duration = DurationBehind("in");
            (Background, BackgroundOpacity) = (GetBackground(name) ?? Background, 1);
            arrive = () =>
            {
                arrive = null;
                SetBackgroundSprite(name);
                place?.Invoke();
                BackgroundOpacity = 1;
            };
            if (BackgroundSprite is { Sprite: not null, Color.A: > 0 })
                yield return Scene.FadeOutBackgroundAsync(duration);
            if (mine != backgroundChanges)
                yield break;
            arrive();
            yield return Scene.FadeInBackgroundAsync(duration);
        }
        else if (command.ContainsKV("out"))
        {
            SetBackgroundSprite(name);
            place?.Invoke();
            BackgroundOpacity = 0;
            yield return Scene.FadeOutBackgroundAsync(DurationBehind("out"));
        }
        else
            yield return CrossFadeBackground(name, DurationBehind("crossfade"), place);

        float DurationBehind(string word) => command.IndexOfValue(word) is >= 0 and var at ? command.ParseFloatAt(at + 1, UsualFade) : UsualFade;
    }

    public IEnumerator CrossFadeBackground(string? backgroundName, float duration, Action? place = null)
    {
        if (GetBackground(backgroundName) is not { } sprite)
            yield break;
        (Background, BackgroundOpacity) = (sprite, 1);
        yield return Scene.CrossFadeBackgroundAsync(sprite, duration, place);
    }

    private void EndBackgroundChange()
    {
        arrive?.Invoke();
        backgroundChanges++;
        Scene.EndBackgroundFades();
    }

    public void SetBackgroundWithParallax(float? position, float? scale) => Scene.BackgroundFrame?.SetParallax(position, scale);

    public void ScreenShake(string? shakeName, float force, float? duration, float? delay)
    {
        if (delay is > 0 and var seconds)
            StartRoutine(ShakeAfter(seconds, shakeName, force, duration));
        else
            Shake(shakeName, force, duration);
    }

    /// <summary>A single knock can't be stopped.</summary>
    public void StopScreenShake(string? shakeName)
    {
        if (Scene.TryGetCameraNoiseByName(shakeName, out var camera))
            Scene.StopShakeNoise(camera);
    }

    public void SetScreenNoiseSettings(string key, NoiseProfile profile) => ScreenNoiseSettings[key] = profile;

    /// <summary>`NOISE Ship 1 2`: a profile, how strong, and in how many seconds. CLEAR lets it end.</summary>
    public IEnumerator ScreenNoiseWithCommandParameters(List<CommandArgs> arguments, RoutineCancellationToken token)
    {
        var start = arguments.IndexOfKeyOrValue(ScreenCommandKey.SCREEN_COMMAND_NOISE_PARAMETER) + 1;
        var values = arguments.Skip(start).Where(static x => !x.HasKey && !x.EqualsValue(CommonCommandKeys.CLEAR)).Select(static x => x.Value).ToList();
        var clear = arguments.ContainsKV(CommonCommandKeys.CLEAR);
        var profile = Scene.Noise?.Profile;
        if (values.Count > 0 && !CommandArgs.TryParseFloat(values[0], out _))
        {
            var name = values[0]!;
            values.RemoveAt(0);
            if ((ScreenNoiseSettings.GetValueOrDefault(name) ?? Resources.GetAssetOrDefault<NoiseProfile>(name)) is not { } named)
            {
                LogWarning($"The camera's noise '{name}' is not loaded; name it in the presets ScreenNoises.");
                yield break;
            }
            profile = named;
        }

        var amplitude = CommandArgs.ParseFloatDefault(values.ElementAtOrDefault(0), clear ? 0 : 1);
        var duration = CommandArgs.ParseFloatDefault(values.ElementAtOrDefault(1), 1);
        noiseSettings.Value = clear ? null : profile;
        noiseScalor.Value = amplitude;
        if (!clear)
        {
            // A camera that stood still begins to tremble softly.
            if (Scene.Noise?.Profile is null)
                Scene.SetNoiseScalor(0);
            Scene.SetNoiseSettings(profile);
        }
        this.StartRoutine(ScreenNoiseScalorRoutine(amplitude, duration, clear, token), ref noise);
    }

    public IEnumerator ScreenNoiseScalorRoutine(float noiseScalor, float duration, bool clearNoise, RoutineCancellationToken token)
    {
        yield return RoutineAnimations.LinearTween(Scene.SetNoiseScalor, Scene.GetNoiseScalor(), noiseScalor, duration, token: token);
        Scene.SetNoiseScalor(noiseScalor);
        if (clearNoise)
            Scene.ClearNoiseSettings();
    }

    /// <summary>Changes how the picture trembles. The next change takes its place.</summary>
    private Routine? noise;
    private int pans;
    private float? dampingBeforePan;

    /// <summary>
    /// Looks to the side: -1 a whole screen to the left, 1 to the right, as far as there is something to see.
    /// A later look ends one that is still on its way.
    /// </summary>
    public IEnumerator Pan(float value, float time, Maths.Easing.EasingFunction? easing)
    {
        if (Scene.DefaultVirtualCamera is not { } camera || camera.GetComponent<PositionComposer>() is not { } composer)
            yield break;
        var mine = ++pans;
        dampingBeforePan ??= composer.Damping.X;
        composer.Damping = composer.Damping with { X = 0 };
        try
        {
            if (time > 0)
            {
                // Only through what can be seen: else the camera would hit the edge long before its time.
                var (least, most) = PanRangeOf(camera);
                yield return RoutineAnimations.LinearTween(
                    x => composer.ScreenPosition = composer.ScreenPosition with { X = mine == pans ? x : composer.ScreenPosition.X },
                    Math.Clamp(composer.ScreenPosition.X, least, most), Math.Clamp(-value, least, most), time, easing is null ? null : new(easing));
            }
            if (mine != pans)
                yield break;
            composer.ScreenPosition = composer.ScreenPosition with { X = -value };
            yield return null;
        }
        finally
        {
            if (mine == pans && dampingBeforePan is { } damping)
            {
                composer.Damping = composer.Damping with { X = damping };
                dampingBeforePan = null;
            }
        }
    }

    /// <summary>Between which places in the picture the followed object can stand before the place ends.</summary>
    private (float Least, float Most) PanRangeOf(VirtualCamera camera)
    {
        var half = camera.State.Lens.OrthographicSize * camera.State.Lens.Aspect;
        var room = Math.Max(0, Scene.GetConfinerBounds().Extents.X - half);
        var target = camera.Follow is { } followed ? Scene.Transform.InverseTransformPoint(followed.Position).X : 0;
        return ((target - room) / (2 * half), (target + room) / (2 * half));
    }

    /// <summary>Covers the whole screen with a colour, or uncovers it.</summary>
    public void ScreenFade(bool fadeIn, Color? color, float time, Maths.Easing.EasingFunction? easing)
    {
        isScreenCovered = fadeIn;
        messenger.Send<FullScreenEffectMessage>(new FullScreenFadeMessage(fadeIn) { Duration = time, Color = color, Easing = easing });
    }

    public IDialogueCamera? GetCamera(string? name) => ObjectsManager.GetCamera(name);

    public IDialogueCamera? GetCameraOrDefault(string? name) => ObjectsManager.GetCameraOrDefault(name);

    public IDialogueCamera? GetOrCreateCamera(string name, string? asKey) => GetCamera(name) ?? ObjectsManager.InstantiateComponent<IDialogueCamera>(name, asKey);

    public bool DestroyCamera(string? name) => ObjectsManager.DestroyObject(name);

    public IDialogueCamera? CopyCamera(string name, string? cameraToCopy, string? priorityType) => ObjectsManager.CopyCamera(name, cameraToCopy, priorityType);

    public async Task<IDialogueCamera?> LoadAndInstantiateCameraAsync(ScreenCommandLoader loader, DialogueCommand command)
    {
        if (!loader.Key.TryGetCameraNameAndAddress(Resources, command, out var name, out var address))
            return null;
        Presenter!.ShowLoadingAssetsIndicator();
        try
        {
            await Resources.LoadSingleMissingAssetAsync(name, address, typeof(SceneObject));
        }
        finally
        {
            Presenter.Live()?.StopLoadingAssetsIndicator();
        }
        return ObjectsManager.InstantiateObject(name, name)?.GetComponent<IDialogueCamera>();
    }

    public void CreateCameraBlend(CustomBlend blend) => Scene.CreateCameraBlend(blend);

    public void RemoveCameraBlend(CustomBlend blend) => Scene.RemoveCameraBlend(blend);

    /// <summary>Lets cameras see farther on each side, in pixels.</summary>
    public void CameraExtendBounds(Insets offset) => Scene.ExtendCameraBoundaryOffset = offset;

    private IEnumerator ShakeAfter(float delay, string? shakeName, float force, float? duration)
    {
        yield return Pause.Seconds(delay);
        Shake(shakeName, force, duration);
    }

    private void Shake(string? shakeName, float force, float? duration)
    {
        if (Scene.TryGetCameraImpulseByName(shakeName, out var impulse))
        {
            impulse.ImpulseDuration = duration ?? UsualShake;
            impulse.Generate(force);
        }
        else if (Scene.TryGetCameraNoiseByName(shakeName, out var camera))
            Scene.StartShakeNoise(camera, force, duration);
        else
            LogWarning($"The stage has no shake '{shakeName}'.");
    }
}
