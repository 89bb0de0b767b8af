/*
 * Keeps the scene's camera shakes and runs at most one trembling camera at a time. FindShakes
 * sorts the children of the shake container into two lists, which the lookups by name search.
 * Starting a shake raises a camera's priority and stopping lowers it again; a routine does the
 * stopping when a duration was given. FindShakes has to run after ChooseChannel, because it copies
 * the brain's channel mask to what it finds.
 */
using System.Collections;
using System.Diagnostics.CodeAnalysis;
using Nightlore.Engine;

namespace Nightlore;

public sealed partial class DialogueScene
{
    private const int IdlePriority = -100;
    private const int ShakingPriority = 100;

    private readonly List<ImpulseSource> impulseShakes = [];
    private readonly List<VirtualCamera> noiseShakes = [];
    private VirtualCamera? shaking;
    private Routine? endOfShake;

    /// <summary>Known before the scene is awake, too.</summary>
    internal IEnumerable<string> ShakeNames => Alive(cameraShakes)?.Children.Select(static x => x.SceneObject.Name) ?? [];

    /// <summary>The trembling that goes on until it is stopped; an empty name for none.</summary>
    internal (string Name, float Force) EndlessShake
    {
        // A shake with a duration counts as none: while its routine runs this gives ("", 0).
        get => Alive(shaking) is { } camera && endOfShake is not { IsRunning: true }
            ? (camera.Name, camera.GetComponent<CameraNoise>()?.AmplitudeGain ?? 1) : ("", 0);
        set
        {
            // Setting ("", 0) during a timed shake equals what the getter gives, so the routine is
            // checked too; otherwise that shake would go on.
            if (value == EndlessShake && endOfShake is not { IsRunning: true })
                return;
            if (Alive(shaking) is { } other)
                StopShakeNoise(other);
            // An empty or unknown name finds nothing, so the old shake has stopped and none
            // follows.
            if (TryGetCameraNoiseByName(value.Name, out var camera))
                StartShakeNoise(camera, value.Force, null);
        }
    }

    /// <summary>Names of shakes ignore case.</summary>
    public bool TryGetCameraImpulseByName(string? name, [NotNullWhen(true)] out ImpulseSource? impulse) => TryFind(impulseShakes, name, out impulse);

    public bool TryGetCameraNoiseByName(string? name, [NotNullWhen(true)] out VirtualCamera? camera) => TryFind(noiseShakes, name, out camera);

    /// <summary>Shows a camera that trembles; without a duration until it is stopped. One trembles at a time.</summary>
    public void StartShakeNoise(VirtualCamera camera, float force, float? duration)
    {
        // Comes first, as it also ends the old timer, which could otherwise cut short a restart of
        // the same camera.
        if (Alive(shaking) is { } other)
            StopShakeNoise(other);
        if (camera.GetComponent<CameraNoise>() is { } own)
            own.AmplitudeGain = force;
        (shaking, camera.Priority) = (camera, ShakingPriority);
        if (duration is { } seconds)
            endOfShake = StartRoutine(StopAfter(camera, seconds));
    }

    public void StopShakeNoise(VirtualCamera camera)
    {
        camera.Priority = IdlePriority;
        // A camera that isn't the current one only loses its priority; the current shake and its
        // timer stay.
        if (shaking != camera)
            return;
        shaking = null;
        StopRoutine(endOfShake);
    }

    private IEnumerator StopAfter(VirtualCamera camera, float seconds)
    {
        yield return Pause.Seconds(seconds);
        StopShakeNoise(camera);
    }

    private static bool TryFind<T>(List<T> shakes, string? name, [NotNullWhen(true)] out T? shake) where T : Component
    {
        // Of several with the same name, the first in the container's order wins.
        shake = string.IsNullOrEmpty(name) ? null : shakes.Find(x => string.Equals(x.Name, name, StringComparison.OrdinalIgnoreCase));
        return shake is not null;
    }

    private void FindShakes()
    {
        if (Alive(cameraShakes) is not { } container)
            return;
        foreach (var child in container.Children)
        {
            // A child with both components counts as an impulse only.
            if (child.GetComponent<ImpulseSource>() is { } impulse)
            {
                impulse.Channels = MainCameraBrain?.ChannelMask ?? -1;
                impulseShakes.Add(impulse);
            }
            else if (child.GetComponent<VirtualCamera>() is { } camera)
            {
                (camera.Priority, camera.Channel) = (IdlePriority, MainCameraBrain?.ChannelMask ?? camera.Channel);
                noiseShakes.Add(camera);
            }
        }
    }
}
