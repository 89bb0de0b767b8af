using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The geometry of a list: which rows are in view, where they lie, which cells live. Rows count from 0 in the provider's shown list;
/// <see cref="Carousel"/> and <see cref="CircularListView"/> have no end and give their providers any number.
/// </summary>
public interface IContentLayout
{
    RectTransform RectTransform { get; }
    IContentProvider? ContentProvider { get; set; }

    /// <summary>The row of a live cell; -1 for any other.</summary>
    int IndexOf(RectTransform? item);

    /// <summary>The live cell of a row, or none.</summary>
    RectTransform? ElementAt(int index);
    Rect RectAt(int index);

    /// <summary>The next pass fills every cell anew and asks which ones must be made again.</summary>
    void MarkForRebuild();

    /// <summary>The next pass fills the cell of this row anew, if it has one.</summary>
    void MarkVisibleIndexForUpdate(int index);
    void MarkAllVisibleIndexesForUpdate();

    /// <summary>The first row in view and the one behind the last.</summary>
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
    /// <summary>Done when the movement ends; a cancelled one ends where it stands.</summary>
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
