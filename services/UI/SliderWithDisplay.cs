using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Picks an amount: a slider with its number, whose end follows the view model.</summary>
public class SliderWithDisplay : ObservableComponent
{
    [Authored] public int initialMax = 100;

    /// <summary>Templates add <c>Source: Parents</c>, because this component is a binding source itself.</summary>
    [Authored] private PropertyBindingReference<int> m_MaxValue = new();
    [Authored] private Slider? slider;

    /// <summary>Shows the number; a screen may show it elsewhere.</summary>
    [Authored] private Label? handlerText;
    private bool isMin;
    private bool isMax;

    public bool IsMin { get => isMin; private set => SetProperty(ref isMin, value); }
    public bool IsMax { get => isMax; private set => SetProperty(ref isMax, value); }
    public int Value
    {
        get => slider == null ? 0 : (int)slider.Value;
        set
        {
            if (slider != null)
                slider.Value = value;
        }
    }

    protected Slider? Slider => slider;

    public void AddListener(Action<float> callback) => slider?.OnValueChanged.AddListener(callback);

    public void RemoveListener(Action<float> callback) => slider?.OnValueChanged.RemoveListener(callback);

    protected override void OnAwake()
    {
        base.OnAwake();
        OnMaxValueChanged(initialMax);
        if (slider == null)
            return;
        slider.OnValueChanged.AddListener(OnValueChanged);
        OnValueChanged(slider.Value);
    }

    protected override void OnEnabled() => m_MaxValue.Bind(this, OnMaxValueChanged);

    protected override void OnDisabled() => m_MaxValue.Unbind(OnMaxValueChanged);

    protected override void OnBindingDestroyed()
    {
        base.OnBindingDestroyed();
        slider?.OnValueChanged.RemoveListener(OnValueChanged);
    }

    private void OnMaxValueChanged(int max)
    {
        if (slider == null)
            return;
        slider.Max = max;
        if (slider.Value > max)
            slider.Value = max;
        OnValueChanged(slider.Value);
    }

    private void OnValueChanged(float value)
    {
        if (handlerText != null)
            handlerText.Text = value.ToString("0", CultureInfo.InvariantCulture);
        (IsMin, IsMax) = (value <= slider!.Min, value >= slider.Max);
    }
}

/// <summary>With buttons for one more and one less.</summary>
public sealed class SliderWithButtons : SliderWithDisplay
{
    [Wired]
    public void IncreaseValue() => Step(1);

    [Wired]
    public void DecreaseValue() => Step(-1);

    private void Step(int by)
    {
        if (Slider != null)
            Slider.Value += by;
    }
}
