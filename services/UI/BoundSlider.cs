using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Sets a slider to a bound number. The player's changes are sent by the slider itself.</summary>
public sealed class BoundSlider : Component
{
    [Authored] private PropertyBindingReference<int> m_Value = new();
    [Authored] private PropertyBindingReference<long> m_Most = new();

    protected override void OnEnabled()
    {
        // The end comes first, or a high number wouldn't fit yet.
        m_Most.Bind(this, ShowMost);
        m_Value.Bind(this, ShowValue);
    }

    protected override void OnDisabled()
    {
        m_Value.Unbind(ShowValue);
        m_Most.Unbind(ShowMost);
    }

    private void ShowMost(long most) => GetComponent<Slider>()!.Max = most;

    private void ShowValue(int value) => GetComponent<Slider>()!.SetValueWithoutNotify(value);
}
