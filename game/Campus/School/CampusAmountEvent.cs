using System.Globalization;
using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound amount of the campus. Thousands are written out, as all other numbers are; letters begin with the millions: 12a is 12,000, and 1045d is 1,045d.</summary>
public sealed class CampusAmountEvent : BoundWidget<string>
{
    private const string Thousands = "a";

    [Authored] private PropertyBindingReference<string> m_BindString = new();

    protected override PropertyBindingReference<string> Reference => m_BindString;

    public static string Write(string amount)
    {
        var digits = amount.TakeWhile(char.IsAsciiDigit).Count();
        if (!long.TryParse(amount.AsSpan(0, digits), CultureInfo.InvariantCulture, out var number))
            return amount;
        var letters = amount[digits..];
        return letters == Thousands ? (1000 * number).ToString("N0", CultureInfo.InvariantCulture) : number.ToString("N0", CultureInfo.InvariantCulture) + letters;
    }

    protected override void OnValue(string? value)
    {
        if (GetComponent<Label>() is { } text)
            text.Text = Write(value ?? "");
    }
}
