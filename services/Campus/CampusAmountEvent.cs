using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A bound amount of the campus, such as 12a for 12,000.</summary>
public sealed class CampusAmountEvent : BoundWidget<string>
{
    [Authored] private PropertyBindingReference<string> m_BindString = new();

    protected override PropertyBindingReference<string> Reference => m_BindString;

    /// <returns>What the letter of an amount is worth, such as "1r = 1000q"; empty where none is shown.</returns>
    public static string Compare(string amount, bool isMarkup = true)
    {
        var index = IndexOf(amount);
        return index < 1 ? "" : $"{Write(1, index, isMarkup)} = {Write(1000, index - 1, isMarkup)}";
    }

    /// <summary>The same for the next letter, since the player's funds may have a higher letter than a price.</summary>
    public static string CompareNext(string amount) =>
        IndexOf(amount) is >= 0 and var index ? Compare("1" + CampusUtils.LetterIndexToString(index + 1), isMarkup: false) : "";

    /// <summary>Letters are slanted, so that no l reads as a 1.</summary>
    public static string Write(string amount)
    {
        var digits = amount.TakeWhile(char.IsAsciiDigit).Count();
        return digits == 0 || digits == amount.Length ? amount : $"{amount[..digits]}<i>{amount[digits..]}</i>";
    }

    private static string Write(int number, int index, bool isMarkup)
    {
        var amount = CampusUtils.AmountToFormattedString(number, index);
        return isMarkup ? Write(amount) : amount;
    }

    /// <summary>0 without letters, and less for what is no amount.</summary>
    private static int IndexOf(string amount) => amount is [>= '0' and <= '9', ..] ? CampusUtils.FormattedStringToAmount(amount).Index : -1;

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
