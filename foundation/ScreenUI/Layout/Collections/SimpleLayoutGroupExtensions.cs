using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets a provider fill a plain row or column, with a cell for every row of its list.</summary>
public sealed class SimpleLayoutGroupExtensions : Component, IContentLayout
{
    [Authored] private LinearGroup m_LayoutGroup = null!;

    private readonly LiveCells cells;
    private bool rebuild = true;
    private IDisposable? pass;

    public SimpleLayoutGroupExtensions() => cells = new(this);

    public RectTransform RectTransform => SceneObject.Rect;

    public IContentProvider? ContentProvider
    {
        get => cells.Provider;
        set
        {
            if (!ReferenceEquals(cells.Provider, value))
                GiveBack(0);
            cells.Provider = value;
        }
    }

    public bool IsMarkedForRebuild => rebuild;

    /// Always thrown, because this layout doesn't scroll.
    public (int First, int End) ViewIndexRange => throw new NotImplementedException();

    public int IndexOf(RectTransform? item) => cells.RowOf(item);

    public RectTransform? ElementAt(int index) => cells.At(index);

    public Rect RectAt(int index) => ElementAt(index)?.Rect ?? default;

    public void MarkForRebuild() => rebuild = true;

    /// <summary>Refreshes all rows, because the list is short.</summary>
    public void MarkVisibleIndexForUpdate(int index) => rebuild = true;

    public void MarkAllVisibleIndexesForUpdate() => rebuild = true;

    /// <summary>Runs in the lists' step, so that a group in a reused cell shows its new items in the same frame.</summary>
    protected override void OnEnabled() => pass = Host.On(FrameStep.Lists, RunPass);

    protected override void OnDisabled() => pass?.Dispose();

    private void RunPass()
    {
        if (!rebuild || !cells.HasProvider || m_LayoutGroup == null)
            return;
        rebuild = false;
        cells.BeginRebuild();
        var count = cells.AskCount();
        GiveBack(count);
        for (var row = 0; row < count; row++)
        {
            // For example a placeholder whose item has arrived.
            if (cells.Has(row) && cells.MustBeRemade(row))
                Destroy(row);
            if (cells.Has(row) || cells.Insert(row, m_LayoutGroup.Transform) is not { } cell)
                continue;
            // A row that failed before must be placed before those that follow it.
            if (cells.Rows[^1] > row)
                cell.SiblingIndex = cells.Cells[cells.Rows.IndexOf(row) + 1].SiblingIndex;
            cells.Fill(row);
        }
        cells.FillMarked();
    }

    /// <summary>Destroys the cells from a row on, because the layout group would count hidden cells.</summary>
    private void GiveBack(int from)
    {
        while (cells.Count > 0 && cells.Rows[^1] >= from)
            Destroy(cells.Rows[^1]);
    }

    private void Destroy(int row)
    {
        var cell = cells.At(row)!;
        cells.Release(row);
        cell.SceneObject.DestroyNow();
    }
}
