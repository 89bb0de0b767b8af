using System.Collections;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows or hides by whether a bound list is empty. It looks when the list is replaced, not when items are added.</summary>
public sealed class EmptyListShowOrHideEvent : EmptinessEvent<IList>
{
    [Authored] private PropertyBindingReference<IList> m_BindList = new();
    [Authored] private bool showOrHideWhenNull;
    [Authored] private bool startHidden;

    protected override PropertyBindingReference<IList> Reference => m_BindList;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (startHidden)
            Show(false);
    }

    protected override void OnValue(IList? value)
    {
        if (value is not null || showOrHideWhenNull)
            ShowFor(value is not { Count: > 0 });
    }
}
