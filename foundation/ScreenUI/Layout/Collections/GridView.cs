using System.Numerics;
using Nightlore.Engine;

namespace Brindle;

/// <summary>A grid of equal cells. A cell's position follows from its index alone, so a grid may have any length.</summary>
public sealed class GridView : SeekableLayout, IContentLayoutEnumerable, IContentLayoutMetrics
{
    private const float SmallestCell = 0.0001f;

    [Authored] private StartCorner m_StartCorner;
    [Authored] private Vector2Rel m_CellSize = new Vector2(100);
    [Authored] private Vector2Rel m_Spacing;

    /// <summary>If false, each line has as many cells as fit.</summary>
    [Authored] private bool m_UseFixedCountForCrossAxis;

    /// <summary>If true, the grid is as long as its items need; otherwise as long as the view.</summary>
    [Authored] private bool m_Compact = true;
    [Authored] private int m_FixedCount = 2;
    [Authored] private float m_MainSizeMin;

    private GridLayouter currentLayout;
    private int currentCount = -1;

    public StartCorner StartCorner { get => m_StartCorner; set => SetProperty(ref m_StartCorner, value); }
    public Vector2Rel SpacingRel { get => m_Spacing; set => SetProperty(ref m_Spacing, value); }
    public bool UseFixedCountForCrossAxis { get => m_UseFixedCountForCrossAxis; set => SetProperty(ref m_UseFixedCountForCrossAxis, value); }
    public int FixedCount { get => m_FixedCount; set => SetProperty(ref m_FixedCount, Math.Max(value, 1)); }
    public bool Compact => m_Compact;

    public Vector2Rel CellSizeRel
    {
        get => m_CellSize;
        set => SetProperty(ref m_CellSize, value with { Value = Vector2.Max(value.Value, new(SmallestCell)) });
    }

    public Vector2 CellSize => m_CellSize.Calculate(LayoutReferenceSize);
    public Vector2 Spacing => m_Spacing.Calculate(LayoutReferenceSize);
    public GridLayouter CurrentLayout => currentLayout;
    public int CurrentCount => currentCount;

    /// <summary>Contains whole lines, so the end may be after the last item.</summary>
    public override (int First, int End) ViewIndexRange
    {
        get
        {
            if (ViewportOrParent is not { } viewport)
                return (0, 0);
            var (min, max) = ContentLayoutUtility.GetViewMinMaxInset(Main, viewport, RectTransform);
            var (first, end) = currentLayout.GetLines(min, max);
            return (first * currentLayout.CrossCellCapacity, end * currentLayout.CrossCellCapacity);
        }
    }

    public int VisibleElementsEstimate
    {
        get
        {
            var across = CountFitting(Cross);
            return CountFitting(Main) * (m_UseFixedCountForCrossAxis ? Math.Min(across, m_FixedCount) : across);
        }
    }

    private protected override int Across => Math.Max(currentLayout.CrossCellCapacity, 1);

    private protected override string NoScrollView => "No scroll view parent for grid view";

    /// <summary>Returns a cell's rectangle for any index, measured from the content's left and top edges, y downwards.</summary>
    public override Rect RectAt(int index)
    {
        if (Cells.AskCount() != currentCount)
            UpdateLayout();
        var at = currentLayout.GetPosition(index);
        return new(at.X, at.Y, currentLayout.CellSize.X, currentLayout.CellSize.Y);
    }

    public IEnumerator<KeyValuePair<int, RectTransform>> GetContentIndexEnumerator() => Cells.Enumerator;

    public void DeleteItem(RectTransform child) => DeleteItemAtIndex(IndexOf(child));

    /// <summary>Releases the cell of an item that leaves the provider. The cells after it move up with their items.</summary>
    /// <exception cref="KeyNotFoundException">The item has no live cell.</exception>
    public void DeleteItemAtIndex(int index)
    {
        if (!Cells.Has(index))
            throw new KeyNotFoundException($"Item {index} has no cell in {this}.");
        Cells.Renumber(index + 1, -1);
        SetDirty();
    }

    public override float GetAnchoredPositionAt(float mainAxisIndex, float pivot, float viewPivot)
    {
        var scrollView = FindScrollView();
        CalculateLayoutInputHorizontal();
        CalculateLayoutInputVertical();
        scrollView.GetContentAndView(out var content, out var view);
        if (currentLayout.TotalSize[Main] <= view.Size[Main])
            return 0;
        // Items side by side share a line, so a position between them means that line.
        var across = currentLayout.CrossCellCapacity;
        var line = across > 1 ? MathF.Floor(mainAxisIndex / across) : mainAxisIndex;
        return AnchoredPositionAt(currentLayout.GetLinePosition(line) + currentLayout.CellSize[Main] * pivot, viewPivot, content, view);
    }

    public override void CalculateLayoutInputHorizontal()
    {
        UpdateLayout();
        CalculateAxis(0);
    }

    public override void CalculateLayoutInputVertical()
    {
        UpdateLayout();
        CalculateAxis(1);
    }

    public override void SetLayoutHorizontal() { }

    public override void SetLayoutVertical()
    {
        for (var i = 0; i < Cells.Count; i++)
            PlaceCell(Cells.Cells[i], Cells.Rows[i]);
    }

    private protected override void BuildElements(bool isRebuild)
    {
        var former = currentLayout;
        UpdateLayout();
        if (former != currentLayout)
        {
            // Shorter content may have another position, which brings other cells into view.
            CalculateAxis(0);
            CalculateAxis(1);
            SetDirty();
        }
        var (first, end) = ViewIndexRange;
        end = Math.Min(end, currentCount);
        Cells.Release(first, end, isRebuild);
        for (var row = first; row < end; row++)
        {
            if (Cells.Has(row) || Cells.Insert(row, Transform) is not { } cell)
                continue;
            PlaceCell(cell, row);
            ContentLayoutUtility.SetActiveOrEnableCanvasOptimization(cell);
            Cells.Fill(row);
        }
        Cells.FillMarked();
    }

    private void UpdateLayout()
    {
        currentCount = Cells.AskCount();
        currentLayout = Build(currentCount);
    }

    private GridLayouter Build(int count)
    {
        var (cell, space) = (CellSize, Spacing);
        var across = m_UseFixedCountForCrossAxis ? m_FixedCount : CountFitting(Cross);
        var along = m_Compact || m_UseFixedCountForCrossAxis ? GridLayouter.CountLines(count, across) : CountFitting(Main);

        var (takenAcross, takenAlong) = (Math.Clamp(count, 1, across), Math.Clamp(GridLayouter.CountLines(count, across), 1, Math.Max(along, 1)));
        var taken = Main == 1 ? (takenAcross, takenAlong) : (takenAlong, takenAcross);
        var required = cell * new Vector2(taken.Item1, taken.Item2) + space * new Vector2(taken.Item1 - 1, taken.Item2 - 1);

        var total = ViewportOrParent is { } reference ? reference.Size : Vector2.Zero;
        total[Main] = Math.Max(m_MainSizeMin, AxisPadding(Main) + Math.Max((cell[Main] + space[Main]) * along - space[Main], 0));
        return new()
        {
            Direction = Direction,
            Count = count,
            CellSize = cell,
            Spacer = space,
            CrossCellCapacity = across,
            MainCellCapacity = along,
            ActualCellCount = taken,
            Corner = m_StartCorner,
            TotalSize = total,
            StartOffset = new(GetStartOffset(ViewportOrParent, 0, required.X), GetStartOffset(ViewportOrParent, 1, required.Y)),
        };
    }

    private int CountFitting(int axis) => GridLayouter.CountFitting(CellSize[axis], Spacing[axis], LayoutReferenceSize[axis] - AxisPadding(axis));

    private void CalculateAxis(int axis)
    {
        var length = currentLayout.TotalSize[axis];
        SetLayoutInputForAxis(length, length, -1, axis);
        if (ViewportOrParent is { } viewport && length <= viewport.Size[axis])
            RectTransform.SetInsetAndSizeFromParentEdge(axis == 0 ? Edge.Left : Edge.Top, 0, length);
        else
            RectTransform.SetSizeWithCurrentAnchors(axis, length);
    }

    private void PlaceCell(RectTransform cell, int index)
    {
        var at = currentLayout.GetPosition(index);
        SetChildAlongAxis(cell, 0, at.X, currentLayout.CellSize.X);
        SetChildAlongAxis(cell, 1, at.Y, currentLayout.CellSize.Y);
    }
}
