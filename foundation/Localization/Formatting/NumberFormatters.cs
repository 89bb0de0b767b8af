using System.Globalization;
using Nightlore.Engine;
using SmartFormat.Core.Extensions;

namespace Brindle;

/// <summary>The formatters that texts call by name, as in "{power:digit(compact)}".</summary>
public static class NumberFormatters
{
    public static void Register(StringTables tables)
    {
        if (tables.Formatter.Has("digit"))
            return;
        tables.Formatter.Add(new ShortDigitFormatter(tables));
        tables.Formatter.Add(new SpiritCostFormatter());
    }

    internal static double ToNumber(IFormattingInfo info, string who) =>
        LocalizeFormatterUtility.IsNumericType(info.CurrentValue)
            ? Convert.ToDouble(info.CurrentValue, CultureInfo.InvariantCulture)
            : throw info.FormattingException($"{who} cannot format '{info.CurrentValue?.GetType().Name ?? "null"}' type, only numbers!");
}

/// <summary>Writes a cost as a change: a positive cost with a minus, a negative one with a plus.</summary>
public sealed class SpiritCostFormatter : IFormatter
{
    public string Name { get; set; } = "spiritcost";
    public bool CanAutoDetect { get; set; }

    public bool TryEvaluateFormat(IFormattingInfo info)
    {
        var value = NumberFormatters.ToNumber(info, "Signed symbol");
        info.Write(value < 0 ? "+" : value > 0 ? "-" : "");
        info.Write(Math.Abs(value).ToString(CultureInfo.CurrentCulture));
        return true;
    }
}
