using Duskmere;

namespace Nightlore.Server;

/// <summary>
/// Things that a player has by name and number. Each kind is one table: those of every <see cref="Belonging"/>, which can be given and
/// paid, and those that only count.
/// </summary>
public readonly record struct Stock(string Name)
{
    /// <summary>Including gems in sockets.</summary>
    public static readonly Stock TotalGems = new(nameof(TotalGems));

    /// <summary>Awakenings done, by character and postcard.</summary>
    public static readonly Stock Awks = new(nameof(Awks));
    public static readonly Stock CharacterAffinity = new(nameof(CharacterAffinity));

    /// <summary>Worn by nobody.</summary>
    public static readonly Stock CommonAccessories = new(nameof(CommonAccessories));
    public static readonly Stock CommonAccessoriesMax = new(nameof(CommonAccessoriesMax));

    /// <summary>Worn by nobody.</summary>
    public static readonly Stock CommonSubAccessories = new(nameof(CommonSubAccessories));
    public static readonly Stock CommonSubAccessoriesMax = new(nameof(CommonSubAccessoriesMax));

    public static readonly IReadOnlyList<Stock> All =
    [
        .. Belonging.All.Select(static x => (Stock)x),
        TotalGems, Awks, CharacterAffinity, CommonAccessories, CommonAccessoriesMax, CommonSubAccessories, CommonSubAccessoriesMax,
    ];

    public static Stock Currencies => Belonging.Currencies;
    public static Stock Tickets => Belonging.Tickets;
    public static Stock Recipes => Belonging.Recipes;
    public static Stock ImproveItems => Belonging.ImproveItems;
    public static Stock AwkTokens => Belonging.AwkTokens;
    public static Stock MaestroBrushTokens => Belonging.MaestroBrushTokens;
    public static Stock Chests => Belonging.Chests;
    public static Stock FreeGems => Belonging.FreeGems;

    public static implicit operator Stock(Belonging kind) => new(kind.Category);

    public override string ToString() => Name;
}

public sealed class Counts : Dictionary<string, long>;
