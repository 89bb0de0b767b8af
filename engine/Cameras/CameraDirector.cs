/*
 * Holds the virtual cameras, brains and impulses, and updates them in one step of the frame.
 * Expired impulses go first, then each virtual camera calculates its state, and the brains come
 * last because they copy that state to their output cameras. A brain's Next also calls FindLive,
 * outside of this step.
 */
namespace Nightlore.Engine;

/// <summary>Updates all virtual cameras and brains once per frame, after the objects have moved.</summary>
public sealed class CameraDirector
{
    private readonly Host host;
    private readonly List<VirtualCamera> cameras = [];
    private readonly List<CameraBrain> brains = [];
    private readonly List<Impulse> impulses = [];
    private long activations;

    public CameraDirector(Host host)
    {
        this.host = host;
        host.On(FrameStep.Director, Refresh);
    }

    internal List<Impulse> Impulses => impulses;

    internal void Add(Impulse impulse) => impulses.Add(impulse);

    internal void Add(CameraBrain brain) => brains.Add(brain);

    internal void Remove(CameraBrain brain) => brains.Remove(brain);

    /// <summary>
    /// The returned number grows with each call, so a camera that is added again counts as newer.
    /// </summary>
    internal long Add(VirtualCamera camera)
    {
        cameras.Add(camera);
        return ++activations;
    }

    internal void Remove(VirtualCamera camera) => cameras.Remove(camera);

    private void Refresh()
    {
        RemoveOldImpulses();
        var seconds = host.Time.Delta;

        // Cameras that aren't shown are updated too, so that each is at its place when it is shown.
        for (var i = 0; i < cameras.Count; i++)
            cameras[i].Refresh(FindOutput(cameras[i]), seconds);
        for (var i = 0; i < brains.Count; i++)
            brains[i].Refresh(FindLive(brains[i]), seconds);
    }

    private void RemoveOldImpulses()
    {
        // Runs backwards, so that RemoveAt shifts only entries that were already checked.
        for (var i = impulses.Count - 1; i >= 0; i--)
        {
            if (host.Time.Seconds >= impulses[i].Begin + impulses[i].Duration)
                impulses.RemoveAt(i);
        }
    }

    private Camera? FindOutput(VirtualCamera camera)
    {
        // The brain added first wins if several share a channel with the camera: mask 6 fits
        // channel 4, but not 1.
        for (var i = 0; i < brains.Count; i++)
        {
            if ((brains[i].ChannelMask & camera.Channel) != 0)
                return brains[i].OutputCamera;
        }
        return null;
    }

    internal VirtualCamera? FindLive(CameraBrain brain)
    {
        VirtualCamera? best = null;
        for (var i = 0; i < cameras.Count; i++)
        {
            var camera = cameras[i];
            if ((brain.ChannelMask & camera.Channel) == 0)
                continue;
            // Priority decides first; with priorities 10 and 10 and activations 3 and 5, the
            // second camera wins.
            if (best is null || camera.CountedPriority > best.CountedPriority
                || camera.CountedPriority == best.CountedPriority && camera.Activation > best.Activation)
                best = camera;
        }
        return best;
    }
}
