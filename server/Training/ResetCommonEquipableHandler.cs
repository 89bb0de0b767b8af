using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Resets a worn piece: it loses its research and gems, and the player gets the costs back.</summary>
internal sealed class ResetCommonEquipableHandler : RequestHandler<ResetCommonEquipableRequest, ImproveResponse>
{
    public override ImproveResponse Answer(ResetCommonEquipableRequest request, Call call)
    {
        var (wardrobe, player) = (new Wardrobe(call), call.Player);
        var character = wardrobe.Character(request.HeldBy);
        var piece = Wardrobe.Worn(character, request.PostCard, request.Accessory, request.SubAccessory);

        // The gems were counted as owned all the time.
        foreach (var gem in (piece.Gems ?? []).Where(x => !string.IsNullOrEmpty(x)))
            player.Add(Stock.FreeGems, gem, 1);
        player.Receive(Tables.Refund(piece, call.Content.Catalogues.BattleStatsProvider, request.ResetLevel));
        if (piece is PostCardInstance card)
            card.ResetHeldItems(request.ResetLevel);
        else
            piece.ResetHeldItems();
        wardrobe.Save(character);
        return new();
    }
}
