using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps an object on the middle of something that is drawn, such as an actor's hand.</summary>
public sealed class SceneObjectPin : Component
{
    [Authored] private Vector3 offset;
    private WorldRenderer? pinned;

    public Vector3 Offset { get => offset; set => offset = value; }

    /// <summary>What draws nothing leaves the pin as it is.</summary>
    public void PinToRenderer(Transform target)
    {
        if (target.GetComponent<WorldRenderer>() is { } renderer)
            pinned = renderer;
    }

    protected override void OnLateUpdate()
    {
        if (pinned != null)
            Transform.Position = pinned!.Transform.TransformPoint(new(pinned.LocalBounds.Center, 0)) + offset;
    }
}
