using System.Collections;
using System.Numerics;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A camera that scripts can use by name.</summary>
public interface IDialogueCamera
{
    DialogueScene? Scene { get; }
    int Priority { get; set; }
    bool PriorityEnabled { get; set; }
    SceneObject SceneObject { get; }
}

/// <summary>A component that reads the words of the command which names its object.</summary>
public interface IDialogueSceneObjectCommandReceiver
{
    void OnCommandReceived(IRunDialogueCommandContext context);
}

/// <summary>What a story's camera shows, or will when it has arrived.</summary>
public readonly record struct CameraView(int Priority, float Zoom, float Dutch, Vector3 Offset, Transform? Follows);

/// <summary>Makes a virtual camera one of the story's.</summary>
[Requires(typeof(VirtualCamera))]
public sealed class DialogueCamera : Component, IDialogueCamera, IDialogueSceneObjectCommandReceiver
{
    private const float LeastZoom = 0.00001f;

    [Authored] private bool startWithSceneDefaultTarget = true;
    [Authored] private float initialZoom = 1;
    private DialogueScene? scene;
    private Routine? travel;
    private CameraView? destination;

    public VirtualCamera VirtualCamera => GetComponent<VirtualCamera>()!;
    public DialogueScene? Scene => scene != null ? scene : scene = GetComponentInParent<DialogueScene>();
    public int Priority { get => VirtualCamera.Priority; set => VirtualCamera.Priority = value; }
    public bool PriorityEnabled { get => VirtualCamera.IsPriorityEnabled; set => VirtualCamera.IsPriorityEnabled = value; }

    /// <summary>2 shows everything twice as large.</summary>
    public float Zoom
    {
        get => GetComponent<Recomposer>() is { } recomposer ? 1 / recomposer.ZoomScale : 1;
        set => SceneObject.GetOrAddComponent<Recomposer>().ZoomScale = 1 / Math.Max(value, LeastZoom);
    }

    public float ZoomPercent { get => Zoom * 100; set => Zoom = value / 100; }

    /// <summary>Roll in degrees.</summary>
    public float Dutch
    {
        get => GetComponent<Recomposer>()?.Dutch ?? 0;
        set => SceneObject.GetOrAddComponent<Recomposer>().Dutch = value;
    }

    public CameraView View
    {
        get => destination is { } there
            ? there with { Priority = Priority, Follows = VirtualCamera.Follow }
            : new(Priority, Zoom, Dutch, GetComponent<PositionComposer>()?.TargetOffset ?? default, VirtualCamera.Follow);
        set
        {
            EndTravel();
            (Priority, Zoom, Dutch) = (value.Priority, value.Zoom, value.Dutch);
            GetComponent<PositionComposer>()?.TargetOffset = value.Offset;
            VirtualCamera.Follow = value.Follows != null ? value.Follows : null;
        }
    }

    public Vector3 TargetOffset { get => Part<PositionComposer>().TargetOffset; set => Part<PositionComposer>().TargetOffset = value; }
    public float NoiseAmplitude { get => Part<CameraNoise>().AmplitudeGain; set => Part<CameraNoise>().AmplitudeGain = value; }
    public float NoiseFrequency { get => Part<CameraNoise>().FrequencyGain; set => Part<CameraNoise>().FrequencyGain = value; }

    public void SetConfinerActive(bool active)
    {
        if (GetComponent<AxisAlignedBoundingBoxConfiner>() is { } confiner)
            confiner.Enabled = active;
    }

    public Transform? GetTargetByObjectPath(string? path) => Scene is { } scene && scene.Transform.TryFindRecursive(path, out var found) ? found : null;

    /// <summary>With a TIME it travels there; the story waits for it.</summary>
    public void OnCommandReceived(IRunDialogueCommandContext context)
    {
        var command = context.Command;
        var (zoom, dutch, offset) = (Zoom, Dutch, GetComponent<PositionComposer>()?.TargetOffset ?? default);
        EndTravel();
        foreach (var argument in command.Args)
            Apply(argument);
        SceneObjectWords.Apply(SceneObject, command);
        if (command.ParseFloatForKey(ScreenCommandKey.TIME) is > 0 and var seconds)
            context.Routine = this.StartRoutine(
                Travel(zoom, dutch, offset, seconds, Maths.Easing.ParseEasingFunction(command.ValueForKey(ScreenCommandKey.EASE, "InOutSine"))), ref travel);
    }

    protected override void OnCreated()
    {
        JoinScene();
        // A copy keeps the zoom of its original.
        if (GetComponent<Recomposer>() is null)
            Zoom = initialZoom;
    }

    protected override void OnParentChanged()
    {
        scene = null;
        JoinScene();
    }

    protected override void OnDestroyed() => scene.Live()?.ObjectsManager.UnregisterObject(SceneObject);

    private IEnumerator Travel(float zoom, float dutch, Vector3 offset, float seconds, Maths.Easing.EasingFunction? easing)
    {
        var composer = GetComponent<PositionComposer>();
        var (toZoom, toDutch, toOffset) = (Zoom, Dutch, composer?.TargetOffset ?? default);
        destination = View;
        for (var elapsed = 0f; ; elapsed += Host.Time.Delta)
        {
            var part = Math.Clamp(elapsed / seconds, 0, 1);
            part = easing?.Invoke(part) ?? part;
            // Each step makes everything larger by the same part.
            Zoom = zoom * MathF.Pow(toZoom / zoom, part);
            Dutch = float.Lerp(dutch, toDutch, part);
            composer?.TargetOffset = Vector3.Lerp(offset, toOffset, part);
            if (elapsed >= seconds)
                break;
            yield return null;
        }
        destination = null;
    }

    private void EndTravel()
    {
        this.StopAndNullRoutine(ref travel);
        destination = null;
    }

    private void JoinScene()
    {
        if (Scene is not { } joined)
            return;
        joined.ObjectsManager.RegisterObject(SceneObject);
        VirtualCamera.Channel = joined.MainCameraBrain?.ChannelMask ?? VirtualCamera.Channel;
        StandBack(joined);
        if (startWithSceneDefaultTarget && VirtualCamera.Follow is null && joined.DefaultVirtualCamera is { } main && main != VirtualCamera)
            VirtualCamera.Follow = main.Follow;
    }

    /// <summary>With perspective it matters how far away a camera stands: as far as the main one.</summary>
    private void StandBack(DialogueScene joined)
    {
        if (joined.OutputCamera is not { Orthographic: false } || joined.DefaultVirtualCamera is not { } main
            || main == VirtualCamera || Transform.LocalPosition.Z != 0)
        {
            return;
        }
        Transform.LocalPosition = Transform.LocalPosition with { Z = main.Transform.LocalPosition.Z };
        VirtualCamera.Lens = VirtualCamera.Lens with { FieldOfView = main.Lens.FieldOfView };
    }

    private void Apply(CommandArgs argument)
    {
        switch (argument.Key?.ToUpperInvariant())
        {
            // A copy has its priority already, by words that are no number.
            case "PRIORITY": Priority = argument.ParseInt(Priority); break;
            case "ZOOM": Zoom = ReadZoom(argument.Value) ?? Zoom; break;
            case "DUTCH": Dutch = argument.ParseFloat(); break;
            case "CONFINE": SetConfinerActive(argument.ParseBool()); break;
            case "TARGET": Follow(argument.Value); break;
            case "START_AT_TARGET" when argument.ParseBool(): VirtualCamera.PreviousStateValid = false; break;
            case "NOISE_AMPLITUDE": NoiseAmplitude = argument.ParseFloat(); break;
            case "NOISE_FREQUENCY": NoiseFrequency = argument.ParseFloat(); break;
            case { } key when key.StartsWith("TARGET_OFFSET", StringComparison.Ordinal):
                TargetOffset = CommonCommandHandlers.ParsePositionComponents("Target_Offset", TargetOffset, key, argument.Value!);
                break;
        }
    }

    /// <summary>What can't be read, or would show nothing, leaves the zoom as it is.</summary>
    private static float? ReadZoom(string? text)
    {
        var isPercent = text?.EndsWith('%') == true;
        if (!CommandArgs.TryParseFloat(isPercent ? text![..^1] : text, out var value) || value <= 0)
            return null;
        return isPercent ? value / 100 : value;
    }

    private void Follow(string? name)
    {
        var camera = VirtualCamera;
        if (string.IsNullOrEmpty(name) || Is("None"))
            camera.Follow = null;
        else if (Is(CommonCommandKeys.Default))
            camera.Follow = Scene?.DefaultVirtualCamera?.Follow;
        else if (Is(CommonCommandKeys.Current))
            camera.Follow = Scene?.MainCameraBrain?.Live?.Follow;
        else if (Scene?.FocusTargetGroups.FirstOrDefault(x => x != null && x.Name == name) is { } group)
        {
            group.SceneObject.SetActive(true);
            camera.Follow = group.Transform;
        }
        else
            camera.Follow = GetTargetByObjectPath(name);

        bool Is(string word) => name.Equals(word, StringComparison.OrdinalIgnoreCase);
    }

    private T Part<T>() where T : Component =>
        GetComponent<T>()
            ?? throw new InvalidOperationException($"The camera '{SceneObject.Path}' needs a {typeof(T).Name} for this; add one to its template.");
}
