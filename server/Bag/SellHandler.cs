using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Sells accessories that nobody wears. The prices come from the shared rules.</summary>
internal sealed class SellHandler : RequestHandler<SellRequest, SellResponse>
{
    public override SellResponse Answer(SellRequest request, Call call)
    {
        var (wardrobe, player, presets) = (new Wardrobe(call), call.Player, call.Content.Catalogues.BattleStatsProvider);
        var payout = new PackagePayout();
        foreach (var id in request.AccessoryIds ?? [])
        {
            var piece = wardrobe.TakeAccessory(id) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
            Tables.SellAccessory(piece, payout, presets);
            if (EquipRules.IsCommon(piece))
                player.Add(Stock.CommonAccessoriesMax, piece.ModelType, -1);
        }
        foreach (var id in request.SubAccessoryIds ?? [])
        {
            var piece = wardrobe.TakeSubAccessory(id) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
            Tables.SellSubAccessory(piece, payout, presets);
            if (EquipRules.IsCommon(piece))
                player.Add(Stock.CommonSubAccessoriesMax, piece.ModelType, -1);
        }
        FirstRoll.End(player.Uid, call.World);
        player.Receive(payout);
        // The gems in a piece aren't sold with it. They were counted as owned before.
        foreach (var (gem, count) in payout.Gems ?? [])
            player.Add(Stock.TotalGems, gem, -count);
        return new() { Payout = payout };
    }
}
