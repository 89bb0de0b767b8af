using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Tells a template's wires when a bound yes or no changes. What it told last outlives being switched off.</summary>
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
