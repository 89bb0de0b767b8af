using Nightlore.Engine;

namespace Brindle;

/// <summary>The data of a list: how many rows there are, and how their cells are made, filled and taken back.</summary>
public interface IContentProvider
{
    int OnCount(IContentLayout layout);

    /// <summary>Gives a cell for the row, new or used before.</summary>
    RectTransform OnInsert(IContentLayout layout, int rowAt);
    void OnUpdate(IContentLayout layout, RectTransform element, int rowAt);

    /// <summary>Whether the live cell must be taken back and made again.</summary>
    bool OnElementNeedsDelete(IContentLayout layout, RectTransform content, int rowAt);
    void OnDelete(IContentLayout layout, RectTransform content, int rowAt);
}

/// <summary>What others may ask of a list's provider.</summary>
public interface IListContentProvider
{
    IVisualCanvasBase? RootCanvasView { get; }
    object? ListObj { get; }
    int Count { get; }
    IContentLayout? ContentLayout { get; }

    /// <summary>What a row shows, by which it is found again when the list has changed.</summary>
    object? KeyAt(int row);

    /// <summary>Makes the shown list anew from its source.</summary>
    void ApplySort();
    int ElementIndexToSourceIndex(int elementIndex);

    /// <summary>-1 when the item is not shown.</summary>
    int SourceIndexToElementIndex(int sourceIndex);
    bool IsListSortedOrFiltered { get; }
}

public interface IListContentProvider<T> : IListContentProvider
{
    IList<T>? List { get; }
}

/// <summary>Takes presses on rows; stands on the provider's object.</summary>
public interface IListContentProviderSelectionHandler
{
    void HandleOnSelected(int index);
    void HandleOnHeld(int index);
    void HandleOnToggleSelected(object? item, bool status);
}

/// <summary>Tells cells whether they are selected while they are filled; stands on the provider's object.</summary>
public interface IListSelectionUpdateHandler
{
    void OnUpdateListElement(RectTransform element, int rowAt, IListElementSelectable listElement);
}
