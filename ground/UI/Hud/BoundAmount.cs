using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows a number of the view model, with its thousands apart.</summary>
public sealed class BoundAmount : BoundWidget<long>
{
    [Authored] private PropertyBindingReference<long> m_Value = new();
    [Authored] private string before = "";

    protected override PropertyBindingReference<long> Reference => m_Value;

    protected override void OnValue(long value) => GetComponent<Label>()!.Text = before + value.ToString("N0", CultureInfo.InvariantCulture);
}
