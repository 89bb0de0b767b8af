using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// Follows the view model's selected index and marks the cell that shows it. The index is that of the source,
/// so sorting or filtering selects another row, but never another item.
/// </summary>
public abstract class ListSelection : BoundWidget<int?>, IListContentProviderSelectionHandler, IListSelectionUpdateHandler
{
    [Authored] private PropertyBindingReference<int?> m_SelectedIndex = new();
    private IListContentProvider m_ContentProvider = null!;
    private int selectedSource = -1;

    protected override PropertyBindingReference<int?> Reference => m_SelectedIndex;

    public void HandleOnSelected(int index) => SendSelect(m_ContentProvider.ElementIndexToSourceIndex(index));

    public void HandleOnHeld(int index) => SendHeld(m_ContentProvider.ElementIndexToSourceIndex(index));

    public abstract void HandleOnToggleSelected(object? item, bool status);

    public void OnUpdateListElement(RectTransform element, int rowAt, IListElementSelectable listElement) =>
        listElement.Selected = selectedSource >= 0 && m_ContentProvider.ElementIndexToSourceIndex(rowAt) == selectedSource;

    protected abstract void SendSelect(int sourceIndex);
    protected abstract void SendHeld(int sourceIndex);

    protected void OnRecievedSelectedIndexChange(int index)
    {
        Refresh(selectedSource);
        selectedSource = index;
        Refresh(index);
    }

    protected override void OnCreated()
    {
        m_ContentProvider = GetComponent<IListContentProvider>()
            ?? throw new InvalidOperationException($"'{SceneObject.Path}' has no list whose selection it could show.");
        base.OnCreated();
    }

    /// <summary>Without an index nothing is selected.</summary>
    protected override void OnValue(int? index) => OnRecievedSelectedIndexChange(index ?? -1);

    private void Refresh(int source)
    {
        if (source >= 0 && m_ContentProvider.SourceIndexToElementIndex(source) is >= 0 and var row)
            m_ContentProvider.ContentLayout?.MarkVisibleIndexForUpdate(row);
    }
}
