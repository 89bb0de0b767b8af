/*
 * Replaces the whole set of gems in one piece that a character wears. Answer finds the piece by
 * the sub-accessory ID or, without one, by postcard or accessory. The local function Move then
 * books the old gems back into the free stock and the new ones out of it.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Sets all gems of a piece. Removed ones can be used again.</summary>
internal sealed class AdjustGemsHandler : RequestHandler<AdjustGemsRequest, AdjustGemsResponse>
{
    public override AdjustGemsResponse Answer(AdjustGemsRequest request, Call call)
    {
        var wardrobe = new Wardrobe(call);
        var character = wardrobe.Character(request.Mob);
        var piece = string.IsNullOrEmpty(request.SubAccessory)
            ? Wardrobe.Worn(character, request.PostCard, request.Accessory, null)
            : Wardrobe.Trainable(character.SubAccessories?.FirstOrDefault(x => x?.ID == request.SubAccessory));
        // Null becomes an empty string, so the other gems keep their sockets. Move skips such
        // entries.
        List<string> gems = [.. (request.Gems ?? []).Select(x => x ?? "")];
        if (gems.Count > MonsterInstance.MAX_GEMS_IN_ANYTHING)
            throw new Refusal(APIExceptionConstants.INVALID_NUMBER);

        // Old gems go back first, so a gem that stays in the piece needs no spare copy: its free
        // count goes from 0 to 1 and back to 0.
        foreach (var gem in piece.Gems ?? [])
            Move(gem, 1);
        foreach (var gem in gems)
            Move(gem, -1);
        piece.Gems = gems;
        wardrobe.Save(character);
        call.Player.Did(Deed.ExchangeGem);
        return new();

        void Move(string? gem, int amount)
        {
            if (!string.IsNullOrEmpty(gem))
                call.Player.Add(Stock.FreeGems, gem, amount);
        }
    }
}
