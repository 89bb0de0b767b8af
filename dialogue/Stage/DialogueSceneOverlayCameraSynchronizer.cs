/*
 * Copies pose, projection, lens, clip planes and view size from the output camera of the scene's
 * brain to the camera beside this component, each time the brain raises Updated while the
 * component is enabled.
 */
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Lets the camera on the same object see what the scene's camera sees, and lie over it.</summary>
public sealed class DialogueSceneOverlayCameraSynchronizer : Component
{
    private Camera? own;
    private CameraBrain? brain;

    protected override void OnCreated() => own = GetComponent<Camera>();

    protected override void OnEnabled()
    {
        // Looked up at each enabling, and kept in a field so that OnDisabled unsubscribes from the
        // very brain that was subscribed to.
        brain = GetComponentInParent<DialogueScene>()?.MainCameraBrain;
        if (brain != null)
            brain!.Updated += Follow;
    }

    protected override void OnDisabled()
    {
        if (brain != null)
            brain!.Updated -= Follow;
    }

    private void Follow(CameraBrain updated)
    {
        // Without an own camera or an output camera nothing is copied, and the last view stays.
        if (own == null || updated.OutputCamera is not { } source)
            return;
        var target = own!;
        target.Transform.Position = source.Transform.Position;
        target.Transform.Rotation = source.Transform.Rotation;
        target.Orthographic = source.Orthographic;
        target.UsesPhysicalLens = source.UsesPhysicalLens;
        target.Lens = source.Lens;
        (target.NearClipPlane, target.FarClipPlane) = (source.NearClipPlane, source.FarClipPlane);
        (target.OrthographicSize, target.FieldOfView, target.Aspect) = (source.OrthographicSize, source.FieldOfView, source.Aspect);
    }
}
