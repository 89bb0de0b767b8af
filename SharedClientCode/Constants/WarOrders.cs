namespace Duskmere;

/// <summary>What a house may order in a war. The game asks before it sends an order, the server before it carries it out.</summary>
public static class WarOrders
{
    /// <summary>At night the first teams of a castle fight, or are about to, and keep their places.</summary>
    public const int PlacesThatHold = 3;

    /// <summary>
    /// A house declares on neighbours of its castles, and anywhere while it has none. No castle may be worth more than one point above what the house holds.
    /// </summary>
    public static bool MayDeclareOn(WarCastle castle, IReadOnlyCollection<WarCastle> own) =>
        !own.Contains(castle) && (own.Count == 0 || own.Any(x => x.Adjacents!.Contains(castle.Name))) && castle.Points <= own.Sum(static x => x.Points) + 1;
}
