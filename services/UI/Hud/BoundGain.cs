using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a change: gains in green, losses in red.</summary>
public sealed class BoundGain : BoundWidget<long>
{
    [Authored] private PropertyBindingReference<long> m_Value = new();

    protected override PropertyBindingReference<long> Reference => m_Value;

    protected override void OnValue(long value)
    {
        var label = GetComponent<Label>()!;
        label.Text = value.ToString("+#,0;−#,0;0", CultureInfo.InvariantCulture);
        // White is the colour of the label's style.
        label.Color = value == 0 ? Color.White : Host.Part<Theme>().ColorOf(value > 0 ? "moss" : "ember");
    }
}
