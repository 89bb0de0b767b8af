using System.Globalization;
using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound amount of the campus. Thousands are written out, as all other numbers are; letters begin with the millions: 12a is 12,000, and 1045d is 1,045d.</summary>
public sealed class CampusAmountEvent : BoundWidget<string>
{
    private const string Thousands = "a";

    [Authored] private PropertyBindingReference<string> m_BindString = new();

    protected override PropertyBindingReference<string> Reference => m_BindString;

    /// <summary>Below a million to the last coin: otherwise small prices would change nothing, and teachers would seem to add more or less than they do.</summary>
    public static string ToTheCoin(float[] amounts, int topIndex)
    {
        var sum = amounts.Select((x, slot) => x * Math.Pow(1000, topIndex - slot)).Sum();
        return sum is >= 1 and < 1_000_000 ? ((long)sum).ToString(CultureInfo.InvariantCulture) : CampusUtils.AmountArrayToFormattedString(amounts, topIndex, capLowest: true);
    }

    /// <returns>What the letter of an amount is worth, such as "1 r = 1,000 q"; empty where none is shown.</returns>
    public static string Compare(string amount, bool isMarkup = true)
    {
        var index = IndexOf(amount);
        if (index < 2)
            return "";
        var letters = CampusUtils.LetterIndexToString(index);
        return $"{Write("1" + letters, isMarkup)} = {(index == 2 ? "1,000,000" : Write("1000" + CampusUtils.LetterIndexToString(index - 1), isMarkup))}";
    }

    /// <summary>The same for the next letter, since the player's funds may have a higher letter than a price.</summary>
    public static string CompareNext(string amount) => IndexOf(amount) is >= 2 and var index ? Compare("1" + CampusUtils.LetterIndexToString(index + 1), isMarkup: false) : "";

    public static string Write(string amount, bool isMarkup = true)
    {
        var digits = amount.TakeWhile(char.IsAsciiDigit).Count();
        if (!long.TryParse(amount.AsSpan(0, digits), CultureInfo.InvariantCulture, out var number))
            return amount;
        var letters = amount[digits..];
        if (letters is "" or Thousands)
            return (letters == Thousands ? 1000 * number : number).ToString("N0", CultureInfo.InvariantCulture);
        // Slanted and apart, so that no l reads as a 1.
        return $"{number.ToString("N0", CultureInfo.InvariantCulture)}\u202F{(isMarkup ? $"<size=90%><i>{letters}</i></size>\u202F" : letters)}";
    }

    /// <summary>0 without letters.</summary>
    private static int IndexOf(string amount) => amount is [>= '0' and <= '9', ..] ? CampusUtils.FormattedStringToAmount(amount).Index : 0;

    protected override void OnValue(string? value)
    {
        if (GetComponent<Label>() is { } text)
            (text.IsMarkup, text.Text) = (true, Write(value ?? ""));
    }
}

/// <summary>The hint beside a bound amount, which explains what the amount's letter is worth.</summary>
public sealed class CampusLetterHint : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_BindString = new();
    [Authored] private bool isPrice;

    protected override PropertyBindingReference<string> Reference => m_BindString;

    protected override void OnValue(string? value)
    {
        if ((isPrice ? CampusAmountEvent.CompareNext(value ?? "") : CampusAmountEvent.Compare(value ?? "", isMarkup: false)) is { Length: > 0 } worth)
            GetComponent<Hint>()?.Tell("UI/CampusLetterWorth", worth);
    }
}
