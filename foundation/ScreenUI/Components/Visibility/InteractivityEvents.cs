using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets a selectable be used while a property is true. Follows the property even while the component is disabled.</summary>
public abstract class SetInteractiveBase<T> : Component where T : Selectable
{
    [Authored] private PropertyBindingReference<bool> m_ShowBinding = new();
    private T? target;

    protected abstract bool IsInverted { get; }

    public void Show(bool isInteractable)
    {
        if (target != null)
            target.Interactable = isInteractable;
    }

    protected override void OnCreated()
    {
        target = GetComponent<T>();
        m_ShowBinding.OnValueChanged += OnValue;
    }

    protected override void OnEnabled() => m_ShowBinding.Bind(this);

    protected override void OnDestroyed()
    {
        m_ShowBinding.OnValueChanged -= OnValue;
        m_ShowBinding.Unbind();
    }

    private void OnValue(bool value) => Show(value != IsInverted);
}

public sealed class SetInteractiveButtonEvent : SetInteractiveBase<Button>
{
    [Authored] private bool disableInteractionWhenTrue;

    protected override bool IsInverted => disableInteractionWhenTrue;
}

/// <summary>Each of the two switches inverts the value; both cancel out.</summary>
public sealed class SetInteractiveSelectable : SetInteractiveBase<Selectable>
{
    [Authored] private bool disableInteractionWhenTrue;
    [Authored] private bool disableBlockingWhenTrue;

    protected override bool IsInverted => disableInteractionWhenTrue != disableBlockingWhenTrue;
}
