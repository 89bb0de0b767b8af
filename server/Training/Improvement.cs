using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

internal static class Improvement
{
    /// <summary>Computes the price of a step before it is made, and pays it if the step is allowed.</summary>
    public static PackagePayout Buy(Player player, Func<PackagePayout> price, Func<bool> apply)
    {
        PackagePayout cost;
        try
        {
            cost = price();
            if (!apply())
                throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        }
        catch (Exception e) when (e is InvalidOperationException or OverflowException)
        {
            // The shared rules return this for a step beyond a limit.
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        }
        player.Pay(cost);
        return cost;
    }

    /// <summary>Reports the training now, because the piece may be sold before missions are computed.</summary>
    public static void Remember(Player player, ImproveCommonHeldItemRequest request, CommonEquipable piece)
    {
        player.Did(Deed.RaisePeculiarity, request.PeculiarityRanksToAdd);
        var record = player.Record;
        if (piece.HistoryLevel <= record.HistoryEver && piece.ArcaneLevel <= record.ArcaneEver)
            return;
        (record.HistoryEver, record.ArcaneEver) = (Math.Max(record.HistoryEver, piece.HistoryLevel), Math.Max(record.ArcaneEver, piece.ArcaneLevel));
        player.SaveRecord();
    }

    public static void Buy(Player player, Func<PackagePayout> price, Action apply) => Buy(player, price, () =>
    {
        apply();
        return true;
    });
}
