using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Runs a template's actions when a bound flag changes. The last value is remembered while the object is inactive.</summary>
public sealed class GenericBoolTriggerEvent : BoundWidget<bool>
{
    [Authored] private PropertyBindingReference<bool> m_BindToBool = new();
    [Authored] private WiredEvent<bool> m_OnChange = new();
    private bool? lastValue;

    protected override PropertyBindingReference<bool> Reference => m_BindToBool;

    protected override void OnValue(bool value)
    {
        if (value == lastValue)
            return;
        lastValue = value;
        m_OnChange.Invoke(value);
    }
}
