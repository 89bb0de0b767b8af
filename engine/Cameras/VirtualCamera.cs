namespace Nightlore.Engine;

/// <summary>
/// A view that a <see cref="CameraBrain"/> can show. The camera is where its object is; a <see cref="PositionComposer"/> moves it
/// so that the followed object appears at a given place on the screen.
/// </summary>
public sealed class VirtualCamera : Component
{
    [Authored] private int priority;
    [Authored] private bool isPriorityEnabled = true;
    [Authored] private int channel = 1;
    [Authored] private float size = Lens.Usual.OrthographicSize;
    [Authored] private float fieldOfView = Lens.Usual.FieldOfView;
    [Authored] private float near = Lens.Usual.Near;
    [Authored] private float far = Lens.Usual.Far;
    [Authored] private Transform? follow;

    private readonly List<CameraExtension> extensions = [];
    private Lens? lens;
    private CameraState state;
    private PositionComposer? composer;
    private CameraNoise? noise;

    public int Priority { get => priority; set => priority = value; }

    /// <summary>Whether the priority counts. If not, the camera has priority 0.</summary>
    public bool IsPriorityEnabled { get => isPriorityEnabled; set => isPriorityEnabled = value; }

    /// <summary>The bit that <see cref="CameraBrain.ChannelMask"/> must contain for a brain to show this camera.</summary>
    public int Channel { get => channel; set => channel = value; }

    public Lens Lens
    {
        get => lens ??= new(size, fieldOfView, Near: near, Far: far);
        set => (lens, size, fieldOfView, near, far) = (value, value.OrthographicSize, value.FieldOfView, value.Near, value.Far);
    }

    public Transform? Follow { get => follow != null ? follow : null; set => follow = value; }

    /// <summary>If false, the camera jumps to its place in the next frame instead of moving there.</summary>
    public bool PreviousStateValid { get; set; }

    public CameraState State => state;

    internal int CountedPriority => isPriorityEnabled ? priority : 0;

    /// <summary>The number of the camera's last activation: cameras that were activated later have a higher one.</summary>
    internal long Activation { get; private set; }

    /// <summary>Calculates the view of this frame. With a negative time, the camera jumps to its place.</summary>
    internal void Refresh(Camera? output, float seconds)
    {
        if (!PreviousStateValid)
            seconds = -1;
        FindParts();
        var seen = Lens;
        if (output != null)
            seen = seen with { Aspect = output!.Aspect, Orthographic = output.Orthographic };

        state = new() { Lens = seen, RawPosition = Transform.Position, RawRotation = Transform.Rotation };
        if (composer is { IsRunning: true } && Follow is { } target)
            state.RawPosition = composer.Place(target.Position, state, seconds);
        Act(CameraStage.Body, seconds);

        // The place from which damping continues in the next frame: without noise, but within the bounds.
        if (composer is { IsRunning: true } && follow != null)
            Transform.Position = state.Position;

        Act(CameraStage.Aim, seconds);
        if (noise is { IsRunning: true })
            noise.Shake(ref state);
        Act(CameraStage.Noise, seconds);
        Act(CameraStage.Finalize, seconds);
        PreviousStateValid = true;
    }

    protected override void OnEnabled()
    {
        PreviousStateValid = false;
        Activation = Host.Part<CameraDirector>().Add(this);
    }

    protected override void OnDisabled() => Host.Part<CameraDirector>().Remove(this);

    private void Act(CameraStage stage, float seconds)
    {
        for (var i = 0; i < extensions.Count; i++)
        {
            if (extensions[i].IsRunning)
                extensions[i].After(this, stage, ref state, seconds);
        }
    }

    private void FindParts()
    {
        extensions.Clear();
        composer = null;
        noise = null;
        var parts = SceneObject.Components;
        for (var i = 0; i < parts.Count; i++)
        {
            switch (parts[i])
            {
                case PositionComposer found: composer ??= found; break;
                case CameraNoise found: noise ??= found; break;
                case CameraExtension found: Insert(found); break;
            }
        }
    }

    private void Insert(CameraExtension extension)
    {
        var at = extensions.Count;
        while (at > 0 && extensions[at - 1].ActingOrder > extension.ActingOrder)
            at--;
        extensions.Insert(at, extension);
    }
}
