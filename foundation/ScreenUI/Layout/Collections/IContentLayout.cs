using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The geometry of a list: which rows are in view, where they are, and which of them have cells. Rows count from 0 in the provider's shown list;
/// <see cref="Carousel"/> and <see cref="CircularListView"/> have no end and pass any number to their providers.
/// </summary>
public interface IContentLayout
{
    RectTransform RectTransform { get; }
    IContentProvider? ContentProvider { get; set; }

    /// <summary>Returns the row of a live cell, or -1 for any other object.</summary>
    int IndexOf(RectTransform? item);

    /// <summary>Returns the live cell of a row, or null.</summary>
    RectTransform? ElementAt(int index);
    Rect RectAt(int index);

    /// <summary>Makes the next pass fill every cell again, and replace those that need it.</summary>
    void MarkForRebuild();

    /// <summary>Makes the next pass fill the cell of this row again, if it has one.</summary>
    void MarkVisibleIndexForUpdate(int index);
    void MarkAllVisibleIndexesForUpdate();

    /// <summary>The first row in view, and the one after the last.</summary>
    (int First, int End) ViewIndexRange { get; }
    bool IsMarkedForRebuild { get; }
}

/// <summary>Moves the content at once: the point <c>pivot</c> of a row meets the point <c>viewPivot</c> of the view (0 is the start, 1 the end).</summary>
public interface IContentLayoutJump
{
    void JumpTo(float index, float pivot, float viewPivot);
}

public interface IContentLayoutScrollerAsync
{
    /// <summary>The task ends with the movement. If it is cancelled, the content stays where it is.</summary>
    Task ScrollToAsync(float index, float pivot, float viewPivot, float time, Maths.Easing.EasingFunction? ease = null, CancellationToken token = default);
}

public interface IContentLayoutMetrics
{
    /// <summary>How many rows fit in view.</summary>
    int VisibleElementsEstimate { get; }
}

public interface IContentLayoutEnumerable
{
    IEnumerator<KeyValuePair<int, RectTransform>> GetContentIndexEnumerator();
}
