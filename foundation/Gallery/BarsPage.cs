/*
 * Registers the page of bars in the gallery and supplies a widget that turns a bound whole number
 * into label text.
 */
using Nightlore.Engine;

namespace Brindle;

[Gallery("Bars", "Widgets")]
public sealed class BarsPage() : TemplatePage("Gallery/Bars");

/// <summary>Writes a bound number into the label on its object.</summary>
public sealed class BarsPageNumber : BoundWidget<long>
{
    [Authored] private PropertyBindingReference<long> m_Value = new();
    [Authored] private string format = "0";

    protected override PropertyBindingReference<long> Reference => m_Value;

    /// <summary>
    /// The invariant culture keeps separators the same whatever language the user has.
    /// </summary>
    protected override void OnValue(long value) => GetComponent<Label>()!.Text = value.ToString(format, System.Globalization.CultureInfo.InvariantCulture);
}
