using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets events that a template wires request a new layout.</summary>
public sealed class RectTransformLayoutRebuilderEvent : Component
{
    /// <summary>The rectangle to lay out; if null, the object's own.</summary>
    [Authored] private RectTransform? m_CustomTransform;

    private RectTransform Target => m_CustomTransform == null ? SceneObject.Rect : m_CustomTransform;

    [Wired]
    public void MarkLayoutForRebuild() => Host.Part<CanvasScheduler>().Mark(Target);

    [Wired]
    public void ForceRebuildLayoutImmediate() => Host.Part<CanvasScheduler>().RebuildNow(Target);
}
