using Nightlore.Engine;

namespace Brindle;

/// <summary>The difference of two bound numbers, to which other widgets can bind, with a colour for gain and loss.</summary>
public sealed class MathValueEvent : ObservableComponent
{
    [Authored] private PropertyBindingReference<long> m_FirstVariableBinding = new();
    [Authored] private PropertyBindingReference<long> m_SecondVariableBinding = new();
    [Authored] private Color m_PositiveColor = new(139 / 255f, 1, 213 / 255f);
    [Authored] private Color m_NeutralColor = new(190 / 255f, 52 / 255f, 85 / 255f);
    [Authored] private Color m_NegativeColor = new(190 / 255f, 52 / 255f, 85 / 255f);
    private long firstVariable;
    private long secondVariable;
    private long result;

    public long Result
    {
        get => result;
        private set
        {
            if (result == value)
                return;
            result = value;
            OnPropertyChanged();
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        m_FirstVariableBinding.Bind(this, OnFirst);
        m_SecondVariableBinding.Bind(this, OnSecond);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        m_FirstVariableBinding.Unbind(OnFirst);
        m_SecondVariableBinding.Unbind(OnSecond);
    }

    private void OnFirst(long value)
    {
        firstVariable = value;
        Recalculate();
    }

    private void OnSecond(long value)
    {
        secondVariable = value;
        Recalculate();
    }

    private void Recalculate()
    {
        Result = secondVariable - firstVariable;
        if (GetComponent<Label>() is { } text)
            text.Color = result == 0 ? m_NeutralColor : result < 0 ? m_NegativeColor : m_PositiveColor;
    }
}
