using Nightlore.Engine;

namespace Brindle;

/// <summary>Follows one property of the view model above while it is enabled.</summary>
public abstract class BoundWidget<T> : Component
{
    /// <summary>The reference that the template fills.</summary>
    protected abstract PropertyBindingReference<T> Reference { get; }

    protected override void OnCreated() => Reference.OnValueChanged += OnValue;

    protected override void OnEnabled() => Reference.Bind(this);

    protected override void OnDisabled() => Reference.Unbind();

    protected override void OnDestroyed()
    {
        Reference.OnValueChanged -= OnValue;
        Reference.Unbind();
    }

    protected abstract void OnValue(T? value);
}
