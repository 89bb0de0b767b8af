using Duskmere;

namespace Nightlore.Server;

internal sealed class ExchangeShopHandler : RequestHandler<ExchangeShopRequest, ExchangeShopResponse>
{
    public override ExchangeShopResponse Answer(ExchangeShopRequest request, Call call) =>
        request is { Shop: null, Trade: null }
            ? new() { Shops = [], ExistingTradeCounts = [], BonusCounts = [], Refresh = call.NextDay }
            : throw new UnansweredException("trades");
}
