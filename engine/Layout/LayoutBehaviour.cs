namespace Nightlore.Engine;

/// <summary>Marks its own rect whenever it is switched on or off, or a setting changes.</summary>
public abstract class LayoutBehaviour : Component
{
    protected RectTransform Rect => SceneObject.Rect;

    protected CanvasScheduler Layout => Host.Part<CanvasScheduler>();

    protected override void OnEnabled() => MarkForLayout();

    protected override void OnDisabled() => Layout.Mark(Transform as RectTransform);

    protected override void OnParentChanged() => MarkForLayout();

    public void MarkForLayout()
    {
        if (IsRunning)
            Layout.Mark(Transform as RectTransform);
    }

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkForLayout();
    }
}
