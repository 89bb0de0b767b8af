using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a number of the view model, with its thousands apart.</summary>
public sealed class BoundAmount : BoundWidget<long>
{
    [Authored] private PropertyBindingReference<long> m_Value = new();
    [Authored] private string before = "";

    /// <summary>Duration of counting up to a higher number.</summary>
    [Authored] private float countSeconds;
    private long? shown;
    private long from;
    private long to;
    private float counted;

    protected override PropertyBindingReference<long> Reference => m_Value;

    protected override void OnValue(long value)
    {
        (from, to, counted) = (shown ?? value, value, 0);
        if (countSeconds <= 0 || value <= from)
            Show(value);
    }

    protected override void OnUpdate()
    {
        if (shown == to)
            return;
        counted += Host.Time.Delta / countSeconds;
        Show(counted >= 1 ? to : from + (long)MathF.Round((to - from) * (1 - (1 - counted) * (1 - counted))));
    }

    private void Show(long value)
    {
        shown = value;
        GetComponent<Label>()!.Text = before + value.ToString("N0", CultureInfo.InvariantCulture);
    }
}
