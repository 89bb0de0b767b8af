using Nightlore.Engine;

namespace Brindle;

public interface IListContentEntryBase
{
    IContentProvider? ContentProvider { get; set; }
}

/// <summary>The component at the root of a cell.</summary>
public interface IListElement : IListContentEntryBase
{
    /// <summary>The template from which the cell was copied.</summary>
    RectTransform? Template { get; set; }
    RectTransform? Element { get; }
    int Index { get; set; }
    int Row { get; }
    object? ItemObject { get; set; }
    void OnUpdated();
    void OnDeleted();
}

public interface IListElementT<T> : IListElement
{
    T? Item { get; set; }
}

public interface IListElementSelectable
{
    bool Selected { get; set; }
}
