using System.Security.Cryptography;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Draws by published odds. Nobody can foresee them: they come from the machine's secure randomness.</summary>
public static class Draws
{
    /// <summary>One outcome. Its chance is its share of all odds.</summary>
    public static PackagePayout Draw(this PackageOdds odds) => Draw(odds.Payouts ?? [], x => x.Odds).Payout;

    /// <param name="weight">At least 0; what weighs nothing is never drawn.</param>
    public static T Draw<T>(IReadOnlyList<T> items, Func<T, int> weight)
    {
        var total = 0;
        foreach (var item in items)
        {
            ArgumentOutOfRangeException.ThrowIfNegative(weight(item));
            total = checked(total + weight(item));
        }
        if (total == 0)
            throw new ContentException("There is nothing to draw from: all odds are 0.");

        var drawn = RandomNumberGenerator.GetInt32(total);
        foreach (var item in items)
        {
            drawn -= weight(item);
            if (drawn < 0)
                return item;
        }
        throw new InvalidOperationException("The weights changed during the draw.");
    }
}
