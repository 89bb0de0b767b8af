using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound amount of the campus, such as 1,045d: its thousands stand apart as those of all other numbers do.</summary>
public sealed class CampusAmountEvent : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_BindString = new();

    protected override PropertyBindingReference<string> Reference => m_BindString;

    public static string Group(string amount)
    {
        var digits = amount.TakeWhile(char.IsAsciiDigit).Count();
        return long.TryParse(amount.AsSpan(0, digits), CultureInfo.InvariantCulture, out var number)
            ? number.ToString("N0", CultureInfo.InvariantCulture) + amount[digits..]
            : amount;
    }

    protected override void OnValue(string? value)
    {
        if (GetComponent<Label>() is { } text)
            text.Text = Group(value ?? "");
    }
}
