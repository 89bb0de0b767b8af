using Nightlore.Engine;

namespace Brindle;

/// <summary>Passes a list of the view model to the provider on the same object.</summary>
public abstract class ListContentProviderSimpleBinding<T> : Component
{
    [Authored] private PropertyBindingReference<IList<T>> m_ListBinding = new();
    private ListContentProviderBase<T> m_ListContentProvider = null!;

    protected virtual void OnPropertyChanged(IList<T>? value) => m_ListContentProvider.SetList(value);

    protected override void OnCreated()
    {
        m_ListContentProvider = GetComponent<ListContentProviderBase<T>>() ?? throw new InvalidOperationException($"'{SceneObject.Path}' has no provider to feed.");
        m_ListBinding.OnValueChanged += OnPropertyChanged;
        m_ListBinding.OnCollectionChanged += m_ListContentProvider.FollowCollection;
    }

    protected override void OnEnabled() => m_ListBinding.Bind(this);

    protected override void OnDisabled() => m_ListBinding.Unbind();

    protected override void OnDestroyed() => m_ListBinding.Unbind();
}
