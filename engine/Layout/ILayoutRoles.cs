namespace Nightlore.Engine;

/// <summary>Sizes on one axis; -1 means not set.</summary>
public readonly record struct LayoutSize(float Min, float Preferred, float Flexible)
{
    public static readonly LayoutSize Unset = new(-1, -1, -1);
}

/// <summary>Reports the size that its rect needs. Children are asked first, horizontal before vertical.</summary>
public interface ISizeReporter
{
    void CalculateLayoutInputHorizontal();
    void CalculateLayoutInputVertical();

    /// <summary>Axis 0 is horizontal, 1 vertical.</summary>
    LayoutSize GetSize(int axis);

    /// <summary>The highest wins, ties take the largest.</summary>
    int LayoutPriority { get; }
}

/// <summary>A rect that its parent's group leaves alone.</summary>
public interface ILayoutOptOut
{
    bool IgnoreLayout { get; }
}

/// <summary>Places rects, parents first, horizontal before vertical.</summary>
public interface IPlacer
{
    void SetLayoutHorizontal();
    void SetLayoutVertical();
}

/// <summary>Places its children: a group.</summary>
public interface IChildPlacer : IPlacer;

/// <summary>Sizes its own rect; runs before a group on the same rect.</summary>
public interface ISelfPlacer : IPlacer;

public enum CanvasStep
{
    BeforeLayout,
    Layout,
    AfterLayout,
    BeforeDraw,
}

/// <summary>Takes part in the next canvas pass after registering for it.</summary>
public interface ICanvasParticipant
{
    Transform Transform { get; }
    void Rebuild(CanvasStep step);
    void LayoutComplete();
    void GraphicUpdateComplete();
}
