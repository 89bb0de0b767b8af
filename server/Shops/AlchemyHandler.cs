using Duskmere;

namespace Nightlore.Server;

/// <summary>Turns stones into gold. Each conversion of a day costs more and gives more than the one before.</summary>
internal sealed class AlchemyHandler : RequestHandler<AlchemyRequest, AlchemyResponse>
{
    private const string Conversions = "alchemy";

    public override AlchemyResponse Answer(AlchemyRequest request, Call call)
    {
        var player = call.Player;
        var done = player.Used(Conversions, Period.Day);
        if (request.Count == 0)
            return new() { ExistingAlchemyCount = done };
        if (request.Count < 0)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);

        Alchemy[] open = [.. Alchemy.Available(call.Content.Catalogues.Read<List<Alchemy>>("Alchemy.json"), player.VipLevel)];
        player.Use(Conversions, open.Length, Period.Day, request.Count);
        var steps = open.AsSpan(done, request.Count).ToArray();
        player.Pay(new() { Currency = new() { [Constants.TOTAL_STONES] = steps.Sum(x => x.StonesRequired) } });
        var gold = steps.Sum(x => x.GoldAtRank(player.Rank));
        player.Add(Stock.Currencies, Constants.GOLD, gold);
        return new() { Converted = gold, ExistingAlchemyCount = done + request.Count };
    }
}
