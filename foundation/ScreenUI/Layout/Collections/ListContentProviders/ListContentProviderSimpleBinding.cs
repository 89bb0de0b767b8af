/*
 * Hands each value that arrives through OnValue to SetList of the provider on the same object,
 * while changes inside the bound collection go straight to its FollowCollection.
 */
using Nightlore.Engine;

namespace Brindle;

/// <summary>Passes a list of the view model to the provider on the same object.</summary>
public abstract class ListContentProviderSimpleBinding<T> : BoundWidget<IList<T>>
{
    [Authored] private PropertyBindingReference<IList<T>> m_ListBinding = new();
    private ListContentProviderBase<T> m_ListContentProvider = null!;

    protected override PropertyBindingReference<IList<T>> Reference => m_ListBinding;

    protected virtual void OnPropertyChanged(IList<T>? value) => m_ListContentProvider.SetList(value);

    protected override void OnCreated()
    {
        // Must be found before base.OnCreated, because OnPropertyChanged uses the provider without
        // a null check.
        m_ListContentProvider = GetComponent<ListContentProviderBase<T>>()
            ?? throw new InvalidOperationException($"'{SceneObject.Path}' has no provider to feed.");
        m_ListBinding.OnCollectionChanged += m_ListContentProvider.FollowCollection;
        base.OnCreated();
    }

    protected override void OnValue(IList<T>? value) => OnPropertyChanged(value);
}
