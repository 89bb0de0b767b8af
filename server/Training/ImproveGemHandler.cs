/*
 * Raises a gem by one or more levels while it stays in a worn piece. Answer finds its socket and
 * then goes level by level: the local function Pay charges for the merge, the total stock swaps
 * the old gem for the next one, and the socket gets the new name. The character is saved after the
 * last level.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Merges unused gems and fragments into a gem in a worn piece.</summary>
internal sealed class ImproveGemHandler : RequestHandler<ImproveGemRequest, ImproveGemResponse>
{
    public override ImproveGemResponse Answer(ImproveGemRequest request, Call call)
    {
        var (wardrobe, player) = (new Wardrobe(call), call.Player);
        var character = wardrobe.Character(request.Mob);
        var piece = Wardrobe.Worn(character, request.PostCard, request.Accessory, request.SubAccessory);
        // No named gem, no list of gems and a gem that isn't in the piece all give -1. Of two
        // equal gems, the first is improved.
        var socket = string.IsNullOrEmpty(request.Gem) ? -1 : piece.Gems?.IndexOf(request.Gem) ?? -1;
        if (socket < 0)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        // A gem two levels below the maximum may gain 1 or 2 levels, but not 3.
        if (request.LevelsToAdd < 1 || request.LevelsToAdd > Tables.MAX_GEM_LEVEL - Gem.GetGemLevel(request.Gem!))
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);

        for (var step = 0; step < request.LevelsToAdd; step++)
        {
            var current = call.Content.Catalogues.Get<Gem>(piece.Gems![socket]) ?? throw new Refusal(APIExceptionConstants.NOT_FOUND);
            var next = Gem.GenerateName(current, current.Level + 1);
            Pay(current);
            player.Add(Stock.TotalGems, current.Name, -1);
            player.Add(Stock.TotalGems, next, 1);
            piece.Gems[socket] = next;
        }
        wardrobe.Save(character);
        return new();

        void Pay(Gem gem)
        {
            // Read again for each level, so gems spent on one level aren't offered for the next.
            // Gems of the same family alone can be merged.
            var free = player.Table(Stock.FreeGems).Where(x => Gem.ParseGemFamilyLevel(x.Key).Family == gem.FamilyName)
                .ToDictionary(x => x.Key, x => (int)x.Value);
            var fragments = (int)player.Amount(Stock.ImproveItems, nameof(ImproveItemName.GemFragment));
            var price = new PackagePayout();
            var (isPossible, used) = Tables.GetGemsForMerge(gem, free, fragments, price);
            if (!isPossible)
                throw new Refusal(APIExceptionConstants.NOT_ENOUGH_CURRENCY);
            // The merge has two parts to pay: the price filled in by GetGemsForMerge, and the free
            // gems that it used.
            player.Pay(price);
            player.Pay(Tables.GemsPackagePayout(gem, used));
        }
    }
}
