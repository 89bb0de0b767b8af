using Duskmere;

namespace Nightlore.Server;

/// <summary>The rules behind every shop's counter.</summary>
internal static class Counter
{
    /// <summary>A character or postcard is worth having once, and awakening it this often less one.</summary>
    private const int MostCopies = Tables.MAX_AWAKENING + 1;

    /// <summary>With the limits that hold for this player.</summary>
    public static Dictionary<string, ShopClient> OpenShops(Call call)
    {
        var open = new Dictionary<string, ShopClient>();
        foreach (var (name, shop) in call.Content.ReadAll<ShopClient>("Shops*.json"))
        {
            if (shop.Stop > 0 && shop.Stop <= call.Now)
                continue;
            shop.Name = name;
            foreach (var (tradeName, trade) in shop.Trades ??= [])
            {
                (trade.Name, trade.Shop) = (tradeName, name);
                if (trade.VipMaxOverride is { Count: > 0 } limits)
                    trade.Max = limits[Math.Min(call.Player.VipLevel, limits.Count - 1)];
            }
            open[name] = shop;
        }
        return open;
    }

    /// <summary>A shop that opens again counts anew.</summary>
    public static string NameOf(ShopClient shop, ShopTradeClient trade) => $"{shop.Name} {trade.Name} {shop.Stop}";

    public static Period PeriodOf(ShopTradeClient trade) => trade.MaxIsDaily ? Period.Day : trade.MaxIsMonthly ? Period.Month : Period.Ever;

    /// <summary>Refuses copies that could never be used.</summary>
    public static void CheckRoom(PackagePayout goods, Player player)
    {
        foreach (var copies in (goods.Mobs ?? []).Concat(goods.PostCards ?? []).GroupBy(x => x))
        {
            var has = (player.Owns(copies.Key) ? 1 : 0) + player.Amount(Stock.Awks, copies.Key) + player.Amount(Stock.AwkTokens, copies.Key);
            if (has + copies.Count() > MostCopies)
                throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
        }
    }
}
