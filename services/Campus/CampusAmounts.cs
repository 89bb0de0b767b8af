using Duskmere;

namespace Nightlore;

/// <summary>Funds and inspiration of the campus are counted in letters.</summary>
[GameService]
public sealed class CampusAmounts(CampusService campus) : IItemAmount
{
    public string? Find(PackageItemData item) => item.ItemName switch
    {
        Constants.CAPITAL => Write(campus.Capital, campus.CapitalIndex),
        nameof(campus.Inspiration) => Write(campus.Inspiration, campus.InspirationIndex),
        _ => null,
    };

    /// <summary>Adds what the letter is worth, because prices may have another one.</summary>
    private static string Write(float[] amounts, int topIndex)
    {
        var amount = CampusUtils.AmountArrayToFormattedString(amounts, topIndex, capLowest: true);
        return CampusAmountEvent.Write(amount) + (CampusAmountEvent.Compare(amount) is { Length: > 0 } worth ? $" ({worth})" : "");
    }
}
