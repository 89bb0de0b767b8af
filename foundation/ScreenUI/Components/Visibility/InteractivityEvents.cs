using Nightlore.Engine;

namespace Brindle;

/// <summary>Lets a selectable be used while a property is true. Follows the property even while the component is disabled.</summary>
public abstract class SetInteractiveBase<T> : BoundWidget<bool> where T : Selectable
{
    [Authored] private PropertyBindingReference<bool> m_ShowBinding = new();
    private T? target;

    protected override PropertyBindingReference<bool> Reference => m_ShowBinding;

    protected abstract bool IsInverted { get; }

    public void Show(bool isInteractable)
    {
        if (target != null)
            target.Interactable = isInteractable;
    }

    protected override void OnCreated()
    {
        target = GetComponent<T>();
        base.OnCreated();
    }

    /// <summary>Stays bound.</summary>
    protected override void OnDisabled() { }

    protected override void OnValue(bool value) => Show(value != IsInverted);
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
