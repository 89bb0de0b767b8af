using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets a provider fill a plain row or column, with a cell for every row of its list.</summary>
public sealed class SimpleLayoutGroupExtensions : Component, IContentLayout
{
    [Authored] private LinearGroup m_LayoutGroup = null!;

    private readonly List<RectTransform> items = [];
    private bool rebuild = true;

    public RectTransform RectTransform => SceneObject.Rect;
    public IContentProvider? ContentProvider { get; set; }
    public bool IsMarkedForRebuild => rebuild;

    /// <exception cref="NotImplementedException">Nothing scrolls here.</exception>
    public (int First, int End) ViewIndexRange => throw new NotImplementedException();

    public int IndexOf(RectTransform? item) => item is null ? -1 : items.IndexOf(item);

    public RectTransform? ElementAt(int index) => index >= 0 && index < items.Count ? items[index] : null;

    public Rect RectAt(int index) => ElementAt(index)?.Rect ?? default;

    public void MarkForRebuild() => rebuild = true;

    /// <summary>The list is short: one changed row refreshes all.</summary>
    public void MarkVisibleIndexForUpdate(int index) => rebuild = true;

    public void MarkAllVisibleIndexesForUpdate() => rebuild = true;

    protected override void OnUpdate()
    {
        if (!rebuild || ContentProvider.IsNullEngineObj() || m_LayoutGroup == null)
            return;
        rebuild = false;
        var count = ContentProvider.OnCount(this);
        for (var row = items.Count - 1; row >= count; row--)
        {
            ContentProvider.OnDelete(this, items[row], row);
            items[row].SceneObject.DestroyNow();
            items.RemoveAt(row);
        }
        for (var row = 0; row < count; row++)
        {
            if (row == items.Count)
            {
                items.Add(ContentProvider.OnInsert(this, row));
                items[row].SetParent(m_LayoutGroup.Transform, worldPositionStays: false);
            }
            ContentProvider.OnUpdate(this, items[row], row);
        }
    }
}
