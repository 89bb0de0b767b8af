using Nightlore.Engine;

namespace Brindle;

/// <summary>
/// The component at the root of a cell. The widgets in the cell bind to it: <c>Item.Name</c>, <c>Row</c>, <c>OddRow</c>, <c>Selected</c>.
/// Each kind of row has a class of its own, with further properties that its widgets need.
/// </summary>
public abstract class ListElementT<T> : ObservableComponent, IListElementT<T>, IListElementSelectable
{
    [Authored] private RectTransform? m_ContentProviderTransform;
    private int index;
    private bool selected;
    private T? item;

    public RectTransform? Template { get; set; }
    public RectTransform? Element => Transform as RectTransform;
    public int Row => index + 1;

    /// <summary>The first row is odd.</summary>
    public bool OddRow => Row % 2 != 0;
    public bool EvenRow => !OddRow;

    public int Index
    {
        get => index;
        set
        {
            if (!SetProperty(ref index, value))
                return;
            OnPropertyChanged(nameof(Row));
            OnPropertyChanged(nameof(OddRow));
            OnPropertyChanged(nameof(EvenRow));
        }
    }

    public bool Selected { get => selected; set => SetProperty(ref selected, value); }

    public T? Item
    {
        get => item;
        set
        {
            var old = item;
            if (SetProperty(ref item, value))
                HandleAfterItemChanged(old, value);
        }
    }

    public object? ItemObject { get => Item; set => Item = value is T fitting ? fitting : default; }

    /// <summary>Stored as a reference to an object of the hierarchy, so that copies of a cell have the same provider.</summary>
    public IContentProvider? ContentProvider
    {
        get => m_ContentProviderTransform == null ? null : m_ContentProviderTransform.GetComponent<IContentProvider>();
        set => m_ContentProviderTransform = (value.Live() as Component)?.Transform as RectTransform;
    }

    [Wired]
    public void SendElementSelect() => FindSelectionHandler()?.HandleOnSelected(Index);

    [Wired]
    public void SendElementHeld() => FindSelectionHandler()?.HandleOnHeld(Index);

    /// <summary>Called when the cell was filled for a row.</summary>
    public virtual void OnUpdated() { }

    /// <summary>Called when the cell was released.</summary>
    public virtual void OnDeleted() { }

    protected virtual void HandleAfterItemChanged(T? old, T? value) { }

    private IListContentProviderSelectionHandler? FindSelectionHandler() =>
        (ContentProvider as Component)?.GetComponent<IListContentProviderSelectionHandler>();
}

/// <summary>The number of the pool to which a cell belongs, where there are several.</summary>
public sealed class ListElementPoolID : Component
{
    public int PoolID { get; set; }
}

/// <summary>Marks the main button of a cell, so that other code can find it.</summary>
public sealed class ListElementPrimaryButton : Component
{
    [Authored] public Button Button = null!;
}

/// <summary>Passes the provider and its layout to the function that decides about the number of rows.</summary>
public sealed class CountListContentEntry(IContentProvider provider, IContentLayout? layout) : IListContentEntryBase
{
    public IContentProvider? ContentProvider { get; set; } = provider;
    public IContentLayout? ContentLayout { get; } = layout;
}

/// <summary>The component that a provider adds to cells whose template has none of the kind.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class DefaultListElementAttribute(Type type) : Attribute
{
    public Type Type { get; } = type;
}
