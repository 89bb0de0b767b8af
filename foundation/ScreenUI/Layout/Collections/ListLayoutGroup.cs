using System.Collections;
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Rows one after another, each as long as its cell. Only rows in view have a cell; for the others, the list remembers the length,
/// or estimates it. When lengths outside the view change, the rows that the player sees stay in their places.
/// </summary>
public sealed class ListLayoutGroup : VirtualLayout, IContentLayoutMetrics
{
    /// <summary>The most rounds in a pass. Cells may turn out shorter than estimated, which leaves room for more rows.</summary>
    private const int MostRounds = 8;

    /// <summary>The number of failing rows after which the search for a first row ends, because more errors would only fill the log.</summary>
    private const int MostAttempts = 20;

    /// <summary>If true, the rows start at the end edge: at the right, or at the bottom as in a chat.</summary>
    [Authored] private bool m_Reverse;
    [Authored] private FloatRel m_Spacing;

    /// <summary>If true, cells fill the list across.</summary>
    [Authored] private bool m_ElementForceExpand = true;
    [Authored] private bool m_UseElementScale = true;

    /// <summary>If true, the list sets the size of the cells across; otherwise they keep their size.</summary>
    [Authored] private bool m_ElementControl = true;

    /// <summary>The smallest length of a row.</summary>
    [Authored] private FloatRel m_MinSizeRel;

    /// <summary>If true, new rows have no length until they have been in view.</summary>
    [Authored] private bool m_DontStartItemsWithMinSize;

    private int count;
    private float viewMin;
    private float viewMax;
    private float laidOutLength;

    public bool Reverse { get => m_Reverse; set => m_Reverse = value; }
    public FloatRel SpacingRel { get => m_Spacing; set => m_Spacing = value; }
    public FloatRel MinSizeRel { get => m_MinSizeRel; set => m_MinSizeRel = value; }
    public bool ElementForceExpand { get => m_ElementForceExpand; set => SetProperty(ref m_ElementForceExpand, value); }
    public bool UseElementScale { get => m_UseElementScale; set => SetProperty(ref m_UseElementScale, value); }
    public bool ElementControl { get => m_ElementControl; set => SetProperty(ref m_ElementControl, value); }

    public float Spacing => m_Spacing.Calculate(LayoutReferenceSize[Main]);
    public float MinSize => m_MinSizeRel.Calculate(LayoutReferenceSize[Main]);
    public LayoutAxis DirectionAxis => Direction;
    public LayoutAxis DirectionCrossAxis => (LayoutAxis)Cross;
    public ListLayoutGroupCachedLayout CachedLayout { get; } = new();

    /// <summary>Where the view begins and ends, measured from the edge where row 0 is.</summary>
    public float ViewMin => viewMin;
    public float ViewMax => viewMax;

    public override (int First, int End) ViewIndexRange => Cells.Count == 0 ? (-1, -1) : (Cells.Rows[0], Cells.Rows[^1] + 1);

    public int VisibleElementsEstimate
    {
        get
        {
            UpdateViewBounds();
            var step = MinSize + Spacing;
            return step <= 0 ? 0 : (int)MathF.Ceiling(Math.Max(viewMax - viewMin, 0) / step);
        }
    }

    private protected override bool IsReversed => m_Reverse;

    private bool IsEndEdge => m_Reverse == (Main == 0);

    /// <summary>Returns the live cell's own rectangle, or one of size -1 for a row without a cell.</summary>
    public override Rect RectAt(int index) => Cells.At(index)?.Rect ?? new(0, 0, -1, -1);

    public override float AxisStartPadding(int axis) => (axis == 0) switch
    {
        true => axis == Main && m_Reverse ? RightPadding : LeftPadding,
        false => axis == Main && m_Reverse ? BottomPadding : TopPadding,
    };

    public float AxisEndPadding(int axis) => AxisPadding(axis) - AxisStartPadding(axis);

    public float GetInsetPositionFromCache(int index, float cachedPosition) => AxisStartPadding(Main) + cachedPosition + Spacing * index;

    /// <summary>Fills every live cell again before the call returns.</summary>
    public void RebuildImmediately()
    {
        MarkForRebuild();
        RunPass();
    }

    /// <summary>Jumps to a part of the content: 0 shows the left or upper end, 1 the right or lower one.</summary>
    public void JumpNormalized(float value)
    {
        var view = FindScrollView();
        MoveTo(view, GetAnchoredPositionNormalized(value));
    }

    public float GetAnchoredPositionNormalized(float value)
    {
        var scrollView = FindScrollView();
        if (IsMarkedForRebuild)
            RunPass();
        CalculateLayoutInputHorizontal();
        CalculateLayoutInputVertical();
        scrollView.GetContentAndView(out var content, out var view);
        return AnchoredPositionOf(value, content, view);
    }

    public override void CalculateLayoutInputHorizontal() => CalculateAxis(0);

    public override void CalculateLayoutInputVertical() => CalculateAxis(1);

    public override void SetLayoutHorizontal() => SetCellsAlongAxis(0);

    public override void SetLayoutVertical() => SetCellsAlongAxis(1);

    private protected override void BuildElements(bool isRebuild)
    {
        UpdateViewBounds();
        if (isRebuild)
            FollowMovedItems();
        UpdateCount();

        var changes = Cells.Release(0, count, isRebuild) + FillMarked();
        for (var round = 0; round < MostRounds; round++)
        {
            var anchor = FindAnchor();
            changes += MeasureCells() + ReleaseOutside();
            var inserted = InsertElements();
            changes += inserted;
            var seenFrom = viewMin;
            KeepInPlace(anchor);
            if (inserted == 0 && viewMin == seenFrom)
                break;
        }
        if (changes > 0 || ContentLength() != laidOutLength)
            SetDirty();
    }

    private void UpdateCount()
    {
        count = Cells.AskCount();
        if (!m_DontStartItemsWithMinSize || count < CachedLayout.CacheCount)
            CachedLayout.ResizeCache(count);
    }

    private int MeasureCells()
    {
        var changes = 0;
        for (var i = 0; i < Cells.Count; i++)
        {
            if (CachedLayout.AddMain(Cells.Rows[i], LengthOf(Cells.Cells[i])))
                changes++;
        }
        return changes;
    }

    private int ReleaseOutside()
    {
        if (Cells.Count == 0)
            return 0;
        var (first, end) = CachedLayout.FindVisibleIndex(AxisStartPadding(Main), Spacing, viewMin, viewMax);
        return Cells.Release(first, end, isRebuild: false);
    }

    /// <summary>
    /// Creates the missing cells in view. Each is measured at once and moves the rows after it, so every row is checked at its latest position.
    /// </summary>
    private int InsertElements()
    {
        if (count == 0)
            return 0;
        if (!CachedLayout.IsCached(0))
            return InsertFirst();

        var inserted = 0;
        var (starting, spacing) = (AxisStartPadding(Main), Spacing);
        var row = Math.Max(CachedLayout.FindVisibleIndex(starting, spacing, viewMin, viewMax).First, 0);
        for (; row < count && CachedLayout.IsInsideView(row, starting, spacing, viewMin, viewMax, bypassCacheFailure: true); row++)
        {
            if (Cells.Has(row) || Insert(row) is not { } cell)
                continue;
            inserted++;
            if (LengthOf(cell) <= 0)
                break;
        }
        return inserted;
    }

    /// <summary>Creates the first row that doesn't fail. Its length is the estimate for the others.</summary>
    private int InsertFirst()
    {
        for (var row = 0; row < Math.Min(count, MostAttempts); row++)
        {
            if (Cells.Has(row) || Insert(row) is not { } cell)
                continue;
            CachedLayout.AddMain(0, LengthOf(cell));
            return 1;
        }
        return 0;
    }

    private RectTransform? Insert(int row)
    {
        if (Cells.Insert(row, Transform) is not { } cell)
            return null;
        ContentLayoutUtility.SetActiveOnCanvasOrSceneObject(cell, true);
        // The cell is measured with its final width and its own length.
        PlaceAcross(cell);
        Place(cell, Main, IsEndEdge, 0, cell.SizeDelta[Main]);
        Cells.Fill(row);
        Scheduler.RebuildNow(cell);
        CachedLayout.AddCross(cell.Size[Cross]);
        CachedLayout.AddMain(row, LengthOf(cell));
        PlaceCell(cell, row);
        return cell;
    }

    private float LengthOf(RectTransform cell) => Math.Max(cell.Size[Main], MinSize);

    private void PlaceCell(RectTransform cell, int row)
    {
        PlaceAcross(cell);
        PlaceAlong(cell, row);
    }

    private void PlaceAlong(RectTransform cell, int row)
    {
        if (CachedLayout.TryGetPositionAndSize(row, out var position, out var size))
            Place(cell, Main, IsEndEdge, GetInsetPositionFromCache(row, position), size);
    }

    private void PlaceAcross(RectTransform cell)
    {
        var inner = RectTransform.Size[Cross] - AxisPadding(Cross);
        var size = cell.Size[Cross];
        if (m_ElementControl)
        {
            var wanted = CanvasScheduler.SizeOf(cell, Cross);
            size = m_ElementForceExpand || wanted.Flexible > 0 ? Math.Max(inner, wanted.Min) : Math.Clamp(inner, wanted.Min, wanted.Preferred);
        }
        // Measured from the left or from the top.
        Place(cell, Cross, isEnd: Cross == 1, GetStartOffset(RectTransform, Cross, size), size);
    }

    /// <summary>Places a cell at a distance from an edge of the content.</summary>
    private void Place(RectTransform cell, int axis, bool isEnd, float distance, float size)
    {
        var scale = m_UseElementScale ? cell.LocalScale[axis] : 1;
        var (min, max, delta, position) = (cell.AnchorMin, cell.AnchorMax, cell.SizeDelta, cell.AnchoredPosition);
        min[axis] = max[axis] = isEnd ? 1 : 0;
        delta[axis] = size;
        position[axis] = isEnd ? -distance - (1 - cell.Pivot[axis]) * size * scale : distance + cell.Pivot[axis] * size * scale;
        (cell.AnchorMin, cell.AnchorMax, cell.SizeDelta, cell.AnchoredPosition) = (min, max, delta, position);
    }

    private void SetCellsAlongAxis(int axis)
    {
        if (axis == Main)
        {
            UpdateViewBounds();
            var anchor = FindAnchor();
            MeasureCells();
            KeepInPlace(anchor);
        }
        for (var i = 0; i < Cells.Count; i++)
        {
            if (axis == Main)
                PlaceAlong(Cells.Cells[i], Cells.Rows[i]);
            else
                PlaceAcross(Cells.Cells[i]);
        }
    }

    private void CalculateAxis(int axis)
    {
        var length = axis == Main ? ContentLength() : LayoutReferenceSize[axis];
        if (axis == Main)
        {
            HoldContentToStart();
            RectTransform.SetSizeWithCurrentAnchors(axis, length);
            laidOutLength = length;
        }
        else
        {
            RectTransform.SetInsetAndSizeFromParentEdge(axis == 0 ? Edge.Left : Edge.Top, 0, length);
        }
        SetLayoutInputForAxis(length, length, axis == Main ? -1 : 1, axis);
    }

    private float ContentLength() => CachedLayout.MainTotalSize + AxisPadding(Main) + Spacing * Math.Max(0, count - 1);

    /// <summary>Anchors the content at the edge where row 0 is, so that it grows and shrinks at the other end.</summary>
    private void HoldContentToStart()
    {
        var (min, max, pivot) = (RectTransform.AnchorMin, RectTransform.AnchorMax, RectTransform.Pivot);
        min[Main] = max[Main] = pivot[Main] = IsEndEdge ? 1 : 0;
        (RectTransform.AnchorMin, RectTransform.AnchorMax, RectTransform.Pivot) = (min, max, pivot);
    }

    private void UpdateViewBounds()
    {
        HoldContentToStart();
        if (ViewportOrParent is not { } viewport)
            return;
        var view = ContentLayoutUtility.CalculateBounds(viewport, RectTransform);
        (viewMin, viewMax) = IsEndEdge ? (-view.Max[Main], -view.Min[Main]) : (view.Min[Main], view.Max[Main]);
    }

    /// <summary>The point that must not move while rows change: the first row in view, or the end of the list when that is in view.</summary>
    private readonly record struct Anchor(int Row, float Inset);

    private Anchor? FindAnchor()
    {
        var (starting, spacing) = (AxisStartPadding(Main), Spacing);
        if (viewMin <= starting || count == 0)
            return null;
        var length = ContentLength();
        if (length > viewMax - viewMin && MathF.Abs(length - viewMax) < 0.5f)
            return new(count, length);

        for (var i = 0; i < Cells.Count; i++)
        {
            var row = Cells.Rows[i];
            if (CachedLayout.TryGetPositionAndSize(row, out var position, out var size) && GetInsetPositionFromCache(row, position) + size > viewMin)
                return new(row, GetInsetPositionFromCache(row, position));
        }
        return null;
    }

    private void KeepInPlace(Anchor? anchor)
    {
        if (anchor is not { } kept)
            return;
        var inset = kept.Row >= count ? ContentLength() : GetInsetPositionFromCache(kept.Row, CachedLayout.GetPosition(kept.Row));
        Shift(inset - kept.Inset);
    }

    private void Shift(float by)
    {
        if (by == 0)
            return;
        var delta = Vector2.Zero;
        delta[Main] = IsEndEdge ? by : -by;
        if (Transform.TryGetAncestor<ScrollViewBase>(out var view) && view.content == RectTransform)
            view.ShiftContent(delta);
        else
            RectTransform.AnchoredPosition += delta;
        (viewMin, viewMax) = (viewMin + by, viewMax + by);
    }

    /// <summary>
    /// When items are added or removed before the view, such as older messages, the rows that the player reads stay in their places:
    /// the cells keep their items and only get new numbers. At the start of the list, new rows push the others on.
    /// </summary>
    private void FollowMovedItems()
    {
        if (Cells.Count == 0 || (Cells.Provider as IListContentProvider)?.ListObj is not IList items)
            return;
        if (MoveOf(Cells.Rows[0], items) is not { } by || by == 0 || Cells.Count > 1 && MoveOf(Cells.Rows[1], items) != by)
            return;

        var anchor = FindAnchor();
        var from = Math.Max(0, -by);
        Cells.Renumber(from, by);
        CachedLayout.Renumber(from, by);
        var isAtEnd = anchor?.Row >= count;
        count = Math.Max(count + by, 0);
        if (anchor is { } kept)
            KeepInPlace(new(isAtEnd ? count : kept.Row + by, kept.Inset));
    }

    private int? MoveOf(int row, IList items)
    {
        if (Cells.At(row)?.GetComponent<IListElement>()?.ItemObject is not { } item)
            return null;
        if (row < items.Count && Equals(items[row], item))
            return 0;
        var now = items.IndexOf(item);
        return now < 0 ? null : now - row;
    }
}
