using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Duskmere;

namespace Nightlore.Server;

/// <summary>The rules behind every shop's counter.</summary>
internal static class Counter
{
    /// <summary>A character or postcard is worth having once, and awakening it this often less one.</summary>
    private const int MostCopies = Tables.MAX_AWAKENING + 1;

    /// <summary>Under which players count each trade. Every answer of a shop asks for all of them.</summary>
    private static readonly ConditionalWeakTable<ShopTradeClient, string> counts = [];

    /// <summary>With the limits that hold for this player. All players of a level see the same shops, so nobody may change them.</summary>
    public static Dictionary<string, ShopClient> OpenShops(Call call) =>
        call.Content.Once(static _ => new Shelves()).GetOrAdd(call.Player.VipLevel, static (level, content) => Read(level, content), call.Content)
            .Where(x => x.Value.Stop <= 0 || x.Value.Stop > call.Now).ToDictionary();

    private static Dictionary<string, ShopClient> Read(int vipLevel, WorldContent content)
    {
        var shops = content.ReadAll<ShopClient>("Shops*.json");
        foreach (var (name, shop) in shops)
        {
            shop.Name = name;
            foreach (var (tradeName, trade) in shop.Trades ??= [])
            {
                (trade.Name, trade.Shop) = (tradeName, name);
                if (trade.VipMaxOverride is { Count: > 0 } limits)
                    trade.Max = limits[Math.Min(vipLevel, limits.Count - 1)];
                counts.Add(trade, Player.NameOf(NameOf(shop, trade)));
            }
        }
        return shops;
    }

    /// <summary>A shop that opens again counts anew.</summary>
    public static string NameOf(ShopClient shop, ShopTradeClient trade) => $"{shop.Name} {trade.Name} {shop.Stop}";

    /// <summary>How often the player has made the trade.</summary>
    public static int Count(ShopTradeClient trade, Period period, Player player) =>
        player.Counted(counts.TryGetValue(trade, out var name) ? name : throw new KeyNotFoundException($"{trade.Name} is in no shop."), period);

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

    /// <summary>All shops by the players' level of loyalty.</summary>
    private sealed class Shelves : ConcurrentDictionary<int, Dictionary<string, ShopClient>>;
}
