using Duskmere;

namespace Nightlore.Server;

/// <summary>Lists all shops with the player's trades, or makes one trade, several times if wanted.</summary>
internal sealed class ExchangeShopHandler : RequestHandler<ExchangeShopRequest, ExchangeShopResponse>
{
    public override ExchangeShopResponse Answer(ExchangeShopRequest request, Call call)
    {
        var shops = ShopTrades.OpenShops(call);
        if (request is { Shop: null, Trade: null })
        {
            var list = new ExchangeShopResponse { Shops = shops, Refresh = shops.Values.Where(x => x.Stop > 0).Select(x => x.Stop).Append(call.NextDay).Min() };
            Tell(list, shops, call.Player);
            return list;
        }
        if (request.Count is < 1 or > ExchangeShopRequest.BULK_BUY_MAX)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
        if (request.Shop is null || request.Trade is null || shops.GetValueOrDefault(request.Shop) is not { Trades: { } trades } shop
            || trades.GetValueOrDefault(request.Trade) is not { } trade || string.IsNullOrEmpty(trade.Item))
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        if (call.Player.Rank < shop.MinLevel)
            throw new Refusal(APIExceptionConstants.NOT_ALLOWED);

        var response = Trade(shop, trade, request.Count, call);
        Tell(response, shops, call.Player);
        return response;
    }

    private static ExchangeShopResponse Trade(ShopClient shop, ShopTradeClient trade, int count, Call call)
    {
        var player = call.Player;
        var goods = Times(call.Content.Payout(trade.Item), count);
        ShopTrades.CheckRoom(goods, player);
        var before = ShopTrades.Count(trade, Period.Ever, player);
        player.Use(ShopTrades.NameOf(shop, trade), trade.Max == 0 ? int.MaxValue : trade.Max, ShopTrades.PeriodOf(trade), count);
        if (!string.IsNullOrEmpty(trade.Cost))
            player.Pay(Times(call.Content.Payout(trade.Cost), count));
        player.Receive(goods);

        var bonus = new PackagePayout();
        if (trade.PackRandomChoices is { Count: > 0 } choices)
        {
            for (var time = 0; time < count; time++)
                bonus.AddPayout(call.Content.Payout(call.Chance.Draw([.. choices], x => x.Value).Key));
        }
        if (trade is { BonusThreshold: > 0, BonusPackage: { } extra }
            && (before + count) / trade.BonusThreshold - before / trade.BonusThreshold is > 0 and var earned)
        {
            bonus.AddPayout(call.Content.Payout(extra), earned);
        }
        player.Receive(bonus);
        return new() { Payout = goods, BonusPayout = bonus.CountAllItems > 0 ? bonus : null };
    }

    private static PackagePayout Times(PackagePayout package, int count)
    {
        var all = new PackagePayout();
        all.AddPayout(package, count);
        return all;
    }

    private static void Tell(ExchangeShopResponse response, Dictionary<string, ShopClient> shops, Player player)
    {
        (response.ExistingTradeCounts, response.BonusCounts) = ([], []);
        foreach (var shop in shops.Values)
        {
            var (taken, towardsBonus) = (response.ExistingTradeCounts[shop.Name] = [], response.BonusCounts[shop.Name] = []);
            foreach (var trade in shop.Trades!.Values)
            {
                if (ShopTrades.Count(trade, ShopTrades.PeriodOf(trade), player) is > 0 and var times)
                    taken[trade.Name] = times;
                if (trade.BonusThreshold > 0)
                    towardsBonus[trade.Name] = ShopTrades.Count(trade, Period.Ever, player) % trade.BonusThreshold;
            }
        }
    }
}
