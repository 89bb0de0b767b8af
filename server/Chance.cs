using System.Security.Cryptography;
using Duskmere;

namespace Nightlore.Server;

/// <summary>All random draws of the game's rules. Ids, codes and keys don't use it: they are always secure.</summary>
public sealed class Chance
{
    private readonly Func<int, int> draw;

    private Chance(Func<int, int> draw) => this.draw = draw;

    /// <summary>From the system's secure random numbers.</summary>
    public static Chance Secure { get; } = new(RandomNumberGenerator.GetInt32);

    /// <summary>The same seed gives the same draws.</summary>
    public static Chance From(int seed)
    {
        var random = new Random(seed);
        return new(limit =>
        {
            lock (random)
                return random.Next(limit);
        });
    }

    /// <summary>At least 0 and below the limit.</summary>
    public int Next(int limit) => draw(limit);

    /// <summary>At least the first value and below the second.</summary>
    public int Next(int least, int limit) => least + draw(limit - least);

    /// <param name="share">The probability, from 0 to 1.</param>
    public bool Happens(double share) => draw(1_000_000) < share * 1_000_000;

    public void Shuffle<T>(T[] items)
    {
        for (var left = items.Length; left > 1; left--)
        {
            var drawn = draw(left);
            (items[left - 1], items[drawn]) = (items[drawn], items[left - 1]);
        }
    }

    /// <summary>One outcome by published odds. Its chance is its share of all odds.</summary>
    public PackagePayout Draw(PackageOdds odds) => Draw(odds.Payouts ?? [], x => x.Odds).Payout;

    /// <param name="weight">At least 0. An item of weight 0 is never drawn.</param>
    public T Draw<T>(IReadOnlyList<T> items, Func<T, int> weight)
    {
        var total = 0;
        foreach (var item in items)
        {
            ArgumentOutOfRangeException.ThrowIfNegative(weight(item));
            total = checked(total + weight(item));
        }
        if (total == 0)
            throw new ContentException("There is nothing to draw from: all odds are 0.");

        var drawn = draw(total);
        foreach (var item in items)
        {
            drawn -= weight(item);
            if (drawn < 0)
                return item;
        }
        throw new InvalidOperationException("The weights changed during the draw.");
    }
}
