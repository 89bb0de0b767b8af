using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets the events of a template ask for a new layout.</summary>
public sealed class RectTransformLayoutRebuilderEvent : Component
{
    /// <summary>The own rect when empty.</summary>
    [Authored] private RectTransform? m_CustomTransform;

    private RectTransform Target => m_CustomTransform == null ? SceneObject.Rect : m_CustomTransform;

    [Wired]
    public void MarkLayoutForRebuild() => Host.Part<CanvasScheduler>().Mark(Target);

    [Wired]
    public void ForceRebuildLayoutImmediate() => Host.Part<CanvasScheduler>().RebuildNow(Target);
}
