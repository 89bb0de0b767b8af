namespace Nightlore.Engine;

/// <summary>
/// Moves the camera on its object to the virtual camera with the highest priority on its channels. Of several, the last activated one is used.
/// When another virtual camera is to be shown, the view moves there in a blend.
/// </summary>
public sealed class CameraBrain : Component
{
    [Authored] private int channelMask = -1;
    [Authored] private BlendStyle blendStyle = BlendStyle.EaseInOut;
    [Authored] private float blendTime = 0.5f;
    private Camera? output;
    private CameraState from;
    private CameraState shown;
    private VirtualCamera? leaving;
    private CameraBlend blend;
    private float elapsed;
    private bool isShowing;

    /// <summary>The channels whose virtual cameras it may show: one bit for each, -1 for all.</summary>
    public int ChannelMask { get => channelMask; set => channelMask = value; }

    public CameraBlend DefaultBlend
    {
        get => new(blendStyle, blendTime);
        set => (blendStyle, blendTime) = (value.Style, value.Time);
    }

    public CustomBlends? CustomBlends { get; set; }

    /// <summary>The camera on the same object.</summary>
    public Camera? OutputCamera => output != null ? output : output = GetComponent<Camera>();

    public VirtualCamera? Live { get; private set; }

    /// <summary>The virtual camera that is shown from the next frame on.</summary>
    public VirtualCamera? Next => Host.Part<CameraDirector>().FindLive(this);

    public bool IsBlending { get; private set; }

    /// <summary>Raised when the output camera has its final place for this frame.</summary>
    public event Action<CameraBrain>? Updated;

    internal void Refresh(VirtualCamera? next, float seconds)
    {
        if (next is null)
        {
            Live = null;
            return;
        }
        if (next != Live)
            ChangeTo(next);
        else
            elapsed += seconds;

        shown = next.State;
        IsBlending = isShowing && blend.At(elapsed) < 1;
        if (IsBlending)
            shown = CameraState.Lerp(leaving is { IsRunning: true } ? leaving.State : from, next.State, blend.At(elapsed));
        else
            leaving = null;
        isShowing = true;
        Show();
        Updated.Tell(this, "a new picture of a camera");
    }

    protected override void OnEnabled() => Host.Part<CameraDirector>().Add(this);

    protected override void OnDisabled()
    {
        Host.Part<CameraDirector>().Remove(this);
        (Live, leaving, isShowing) = (null, null, false);
    }

    /// <summary>Starts the blend to another camera. If it interrupts a blend, it starts from the view which that one had reached.</summary>
    private void ChangeTo(VirtualCamera next)
    {
        var former = Live;
        leaving = IsBlending ? null : former;
        from = shown;
        elapsed = 0;
        blend = former is null ? default : CustomBlends?.Find(former.Name, next.Name) ?? DefaultBlend;
        Live = next;
    }

    private void Show()
    {
        if (OutputCamera is not { } camera)
            return;
        camera.Transform.Position = shown.Position;
        camera.Transform.Rotation = shown.Rotation;
        camera.OrthographicSize = shown.Lens.OrthographicSize;
        camera.FieldOfView = shown.Lens.FieldOfView;
        camera.NearClipPlane = shown.Lens.Near;
        camera.FarClipPlane = shown.Lens.Far;
    }
}
