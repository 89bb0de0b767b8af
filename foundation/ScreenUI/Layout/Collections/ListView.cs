/*
 * Lays out rows of differing sizes along one axis and keeps cells for the rows in view. A pass
 * goes through BuildElements, which asks for the row count, brings the rects in line with it,
 * releases cells out of view and inserts new ones until a row starts behind the view. Sizes come
 * in through PlaceCell, which stores them in indexRects and lets MoveRows shift the rows behind.
 * The search for visible rows, the jump target and the content size rest on these stored values.
 */
using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Rows one after another whose sizes are set by code (<see cref="OnGetCellSize"/>). It can jump and scroll to a row.
/// Rows that never had a cell have no size.
/// </summary>
public sealed class ListView : SeekableLayout
{
    [Authored] private FloatRel m_Spacing;

    /// <summary>Returns the size of a row's cell. There is no other source of sizes.</summary>
    public Func<int, RectTransform, Vector2>? OnGetCellSize;

    /// <summary>
    /// One rect per row in row order, with or without a cell. A row keeps its size when its cell is
    /// released, so scrolling it away doesn't shorten the content.
    /// </summary>
    private readonly List<Rect> indexRects = [];
    /// <summary>
    /// Along the main axis the sum of the row sizes and the gaps between them, across it the
    /// largest row. CalculateAxis adds the padding.
    /// </summary>
    private Vector2 contentSizeWithoutPadding;
    private bool cellLayoutRebuildRequired = true;
    private int currentCount;

    public FloatRel SpacingRel { get => m_Spacing; set => m_Spacing = value; }
    public float Spacing => m_Spacing.Calculate(LayoutReferenceSize[Main]);

    /// <summary>The content's length.</summary>
    public float Length => RectTransform.Size[Main];

    public override (int First, int End) ViewIndexRange
    {
        get
        {
            if (ViewportOrParent is not { } viewport || currentCount == 0)
                return (0, 0);
            // The end is exclusive, hence the + 1. IndexAtInset yields a row even for an inset
            // past the last one.
            var (min, max) = ContentLayoutUtility.GetViewMinMaxInset(Main, viewport, RectTransform);
            return (IndexAtInset(min), IndexAtInset(max) + 1);
        }
    }

    /// <summary>Measured from the content's left and top edges, y downwards.</summary>
    public override Rect RectAt(int index) =>
        index >= 0 && index < indexRects.Count ? indexRects[index] : throw new KeyNotFoundException($"The list has no row {index}.");

    /// <summary>Makes the next pass start with rows without a size again.</summary>
    public void MarkRebuildCellLayout() => cellLayoutRebuildRequired = true;

    public override float GetAnchoredPositionAt(float mainAxisIndex, float pivot, float viewPivot)
    {
        var scrollView = FindScrollView();
        // A pending rebuild runs first, because the rects read below must match the provider's
        // rows.
        if (IsMarkedForRebuild)
            RunPass();
        if (currentCount == 0)
            return 0;
        // The content must have its current length before it is measured against the view.
        CalculateLayoutInputHorizontal();
        CalculateLayoutInputVertical();
        scrollView.GetContentAndView(out var content, out var view);

        // The cast drops the fraction, so 2.7 aims at row 2. A row before the list gives the
        // content's start and one past it the content's end. A row at 60 with size 30 and pivot
        // 0.5 gives 75.
        var row = (int)mainAxisIndex;
        var point = row < 0 ? 0 : row >= indexRects.Count ? content.Size[Main] : indexRects[row].Min[Main] + indexRects[row].Size[Main] * pivot;
        return AnchoredPositionAt(point, viewPivot, content, view);
    }

    public override void CalculateLayoutInputHorizontal() => CalculateAxis(0);

    public override void CalculateLayoutInputVertical() => CalculateAxis(1);

    /// <summary>
    /// Empty because PlaceCell sets both axes at once, in the vertical step.
    /// </summary>
    public override void SetLayoutHorizontal() { }

    public override void SetLayoutVertical()
    {
        for (var i = 0; i < Cells.Count; i++)
            PlaceCell(Cells.Cells[i], Cells.Rows[i]);
    }

    private protected override void BuildElements(bool isRebuild)
    {
        var wasEmpty = currentCount == 0;
        currentCount = Cells.AskCount();
        // New rows have no size yet: from where the former ones were scrolled to, only the last of them would be in view.
        if (wasEmpty && currentCount > 0 && Transform.TryGetAncestor<ScrollViewBase>(out var view))
            view.SetNormalizedPosition(Main == 0 ? 0 : 1, Main);
        // Must be read before UpdateLayoutRects, which clears the flag.
        var isNew = isRebuild || cellLayoutRebuildRequired;
        UpdateLayoutRects();
        // The range (0, 0) releases every cell; otherwise those past the end or destroyed go.
        // Releasing comes first, so that FillMarked doesn't fill cells that are about to be given
        // back.
        var changes = Cells.Release(0, isNew ? 0 : currentCount, isRebuild: false) + FillMarked();
        if (changes > 0)
            SetLayoutVertical();
        if (Cells.Count > 0)
        {
            // The sizes stored above may have pushed cells out of view, so the range is computed
            // only now.
            var (first, end) = ViewIndexRange;
            changes += Cells.Release(first, end, isRebuild: false);
        }

        // Every cell that gets its size moves the rows after it, so the loop ends when these are out of view.
        for (var row = ViewIndexRange.First; row < currentCount && !IsBehindView(row); row++)
        {
            if (Cells.Has(row) || Cells.Insert(row, Transform) is not { } cell)
                continue;
            // Placed before filling so that the provider gets a cell with a size, and again after
            // it because the content may change what OnGetCellSize returns.
            PlaceCell(cell, row);
            ContentLayoutUtility.SetActiveOrEnableCanvasOptimization(cell);
            Cells.Fill(row);
            PlaceCell(cell, row);
            changes++;
        }
        if (changes > 0)
            SetDirty();
    }

    private void UpdateLayoutRects()
    {
        if (!cellLayoutRebuildRequired && indexRects.Count == currentCount)
            return;
        if (cellLayoutRebuildRequired)
            indexRects.Clear();
        cellLayoutRebuildRequired = false;
        contentSizeWithoutPadding = Vector2.Zero;
        contentSizeWithoutPadding[Main] = Spacing * Math.Max(currentCount - 1, 0);

        // Rows that existed before keep their sizes.
        if (indexRects.Count > currentCount)
            indexRects.RemoveRange(currentCount, indexRects.Count - currentCount);
        while (indexRects.Count < currentCount)
            indexRects.Add(default);
        // Rows of 50, 30 and 30 with spacing 10 give 20 + 110 = 130.
        for (var row = 0; row < currentCount; row++)
        {
            contentSizeWithoutPadding[Main] += indexRects[row].Size[Main];
            contentSizeWithoutPadding[Cross] = Math.Max(contentSizeWithoutPadding[Cross], indexRects[row].Size[Cross]);
        }
        MoveRows(0);
    }

    private void PlaceCell(RectTransform cell, int row)
    {
        var rect = indexRects[row];
        var size = OnGetCellSize?.Invoke(row, cell) ?? rect.Size;
        // Differences up to about 0.03 are ignored, so that rounding doesn't move all later rows.
        // Without a delegate the stored size stays.
        if ((size - rect.Size).LengthSquared() > 0.001f)
        {
            // Adding only the difference saves a sum over all rows. The cross size can only grow
            // here; UpdateLayoutRects finds it anew.
            contentSizeWithoutPadding[Main] += size[Main] - rect.Size[Main];
            contentSizeWithoutPadding[Cross] = Math.Max(contentSizeWithoutPadding[Cross], size[Cross]);
            indexRects[row] = rect with { Width = size.X, Height = size.Y };
            MoveRows(row);
        }
        SetToRect(cell, row);
    }

    /// <summary>Places every row after the given one at the end of the row before it.</summary>
    private void MoveRows(int from)
    {
        var spacing = Spacing;
        for (var row = from; row < currentCount; row++)
        {
            var min = Vector2.Zero;
            // Each row builds on the one before it, so the loop must ascend: sizes 50 and 30 with
            // spacing 10 put rows 0 to 2 at 0, 60 and 100.
            min[Main] = row == 0
                ? Math.Max(GetStartOffset(ViewportOrParent, Main, contentSizeWithoutPadding[Main]), 0)
                : indexRects[row - 1].Max[Main] + spacing;
            min[Cross] = GetStartOffset(ViewportOrParent, Cross, indexRects[row].Size[Cross]);
            indexRects[row] = indexRects[row] with { X = min.X, Y = min.Y };
            if (row > from && Cells.At(row) is { } cell)
                SetToRect(cell, row);
        }
    }

    private void SetToRect(RectTransform cell, int row)
    {
        var rect = indexRects[row];
        SetChildAlongAxis(cell, 0, rect.X, rect.Width);
        SetChildAlongAxis(cell, 1, rect.Y, rect.Height);
    }

    private void CalculateAxis(int axis)
    {
        // Without a provider the content keeps the size it has.
        if (!Cells.HasProvider)
            return;
        var length = AxisPadding(axis) + contentSizeWithoutPadding[axis];
        SetLayoutInputForAxis(length, length, -1, axis);
        RectTransform.SetSizeWithCurrentAnchors(axis, length);
    }

    /// <summary>
    /// Without a viewport every row counts as behind, so BuildElements inserts no cells.
    /// </summary>
    private bool IsBehindView(int row) =>
        ViewportOrParent is not { } viewport || indexRects[row].Min[Main] > ContentLayoutUtility.GetViewMinMaxInset(Main, viewport, RectTransform).Max;

    /// <summary>
    /// Binary search for the first row that ends at or after the inset, or the last row if none
    /// does. It relies on ends that ascend with the rows. With ends at 50, 90 and 130, an inset of
    /// 95 gives row 2, even if that row starts at 100.
    /// </summary>
    private int IndexAtInset(float inset)
    {
        var (low, high) = (0, currentCount - 1);
        while (low < high)
        {
            var middle = (low + high) / 2;
            if (indexRects[middle].Max[Main] < inset)
                low = middle + 1;
            else
                high = middle;
        }
        return low;
    }
}
