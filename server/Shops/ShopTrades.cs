using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Rules of all shops.</summary>
internal static class ShopTrades
{
    /// <summary>The most copies of a character or postcard that a player can use: one to own, and the others to awaken it.</summary>
    private const int MostCopies = Tables.MAX_AWAKENING + 1;

    /// <summary>The names under which trades are counted. Every answer of a shop needs all of them.</summary>
    private static readonly ConditionalWeakTable<ShopTradeClient, string> counts = [];

    /// <summary>The shops with this player's limits. Players of the same level share them, so they must not be changed.</summary>
    public static Dictionary<string, ShopClient> OpenShops(Call call) =>
        call.Content.Once(static _ => new Shelves()).GetOrAdd(call.Player.VipLevel, static (level, content) => Read(level, content), call.Content)
            .Where(x => (x.Value.Stop <= 0 || x.Value.Stop > call.Now) && !SpecialsHandler.HasEnded(x.Key, call.Now, call.Content)).ToDictionary();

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

    /// <summary>Includes the shop's opening time, so that each opening has its own count.</summary>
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
