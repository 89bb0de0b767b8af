using Nightlore.Engine;

namespace Brindle;

/// <summary>The data of a list: the number of rows, and how their cells are created, filled and released.</summary>
public interface IContentProvider
{
    int OnCount(IContentLayout layout);

    /// <summary>Returns a cell for the row, either new or used before.</summary>
    RectTransform OnInsert(IContentLayout layout, int rowAt);
    void OnUpdate(IContentLayout layout, RectTransform element, int rowAt);

    /// <summary>Returns whether the live cell must be released and created again.</summary>
    bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt);
    void OnDelete(IContentLayout layout, RectTransform content, int rowAt);
}

/// <summary>The part of a list's provider that other components may use.</summary>
public interface IListContentProvider
{
    IVisualCanvasBase? RootCanvasView { get; }
    object? ListObj { get; }
    int Count { get; }
    IContentLayout? ContentLayout { get; }

    /// <summary>Returns what a row shows, by which the row is found again when the list has changed.</summary>
    object? KeyAt(int row);

    /// <summary>Creates the shown list again from its source.</summary>
    void ApplySort();
    int ElementIndexToSourceIndex(int elementIndex);

    /// <summary>Returns -1 when the item isn't shown.</summary>
    int SourceIndexToElementIndex(int sourceIndex);
    bool IsListSortedOrFiltered { get; }
}

public interface IListContentProvider<T> : IListContentProvider
{
    IList<T>? List { get; }
}

/// <summary>Handles presses on rows. Must be on the provider's object.</summary>
public interface IListContentProviderSelectionHandler
{
    void HandleOnSelected(int index);
    void HandleOnHeld(int index);
    void HandleOnToggleSelected(object? item, bool status);
}

/// <summary>Sets whether cells are selected while they are filled. Must be on the provider's object.</summary>
public interface IListSelectionUpdateHandler
{
    void OnUpdateListElement(RectTransform element, int rowAt, IListElementSelectable listElement);
}
