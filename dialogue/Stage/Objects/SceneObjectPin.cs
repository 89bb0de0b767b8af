using System.Numerics;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Keeps an object on the middle of something that is drawn, such as an actor's face.</summary>
public sealed class SceneObjectPin : Component
{
    [Authored] private Vector3 offset;
    private WorldRenderer? pinned;
    private string? part;
    private IDisposable? step;

    public Vector3 Offset { get => offset; set => offset = value; }

    /// <summary>False once that is gone.</summary>
    public bool IsHeld => pinned != null;

    /// <summary>What draws nothing leaves the pin as it is.</summary>
    public void PinToRenderer(Transform target)
    {
        if (target.GetComponent<WorldRenderer>() is { } renderer)
            (pinned, part) = (renderer, null);
    }

    /// <summary>People are drawn in layers, as one. The pin follows the layer of this name through all moves.</summary>
    public void PinToPart(LayeredFigure figure, string layer) => (pinned, part) = (figure, layer);

    /// <summary>Figures have taken their pose by then: the pin is never behind.</summary>
    protected override void OnEnabled() => step = Host.On(FrameStep.Director, Follow);

    protected override void OnDisabled() => step?.Dispose();

    private void Follow()
    {
        if (pinned == null)
            return;
        if (part is null)
            Transform.Position = pinned!.Transform.TransformPoint(new(pinned.LocalBounds.Center, 0)) + offset;
        else if (((LayeredFigure)pinned!).TryFindPart(part, out var place))
            Transform.Position = place + offset;
    }
}
