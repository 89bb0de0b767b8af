/*
 * Makes a character wear exactly what the request names. The local function Change runs once for
 * each kind of piece: it keeps what is already worn, gets the rest through PutOn and returns what
 * is left over to the wardrobe. A missing or empty ID leaves its slot empty. The character is
 * saved once, after the last kind.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>Sets the whole equipment of a character. New pieces must be unused and suitable.</summary>
internal sealed class EquipHandler : RequestHandler<EquipRequest, EquipResponse>
{
    public override bool HasSlots => true;

    public override EquipResponse Answer(EquipRequest request, Call call)
    {
        var wardrobe = new Wardrobe(call);
        var character = wardrobe.Character(request.Mob);
        var (monster, rank, presets) = (character.Monster!, call.Player.Rank, call.Content.Catalogues.BattleStatsProvider);

        // Single pieces are wrapped in a list of one, so that Change can handle them like the
        // kinds with several slots.
        character.PostCard =
            Change([character.PostCard], [request.PostCard], 1, x => x.ModelType, wardrobe.TakePostCard, (x, _) => EquipRules.Suits(monster, x.PostCard!))[0];
        character.MainAccessory = Change([character.MainAccessory], [request.AccessoryID], 1, x => x.ID, wardrobe.TakeAccessory,
            (x, _) => EquipRules.Suits(monster, x.Accessory!))[0];
        character.SubAccessories = Change(
            character.SubAccessories, request.SubAccessoriesIDs, MonsterInstance.MAX_SUB_ACCESSORIES, x => x.ID, wardrobe.TakeSubAccessory,
            (x, slot) => EquipRules.Suits(slot, x.SubAccessory!));
        character.Spirit = Change(character.Spirit, request.SpiritIDs, MonsterInstance.MAX_SPIRITS, x => x.ID, wardrobe.TakeSpirit, (_, _) => true);
        wardrobe.Save(character);
        return new();

        T?[] Change<T>(T?[]? worn, string?[]? wanted, int slots, Func<T, string> idOf, Func<string, T?> take, Func<T, int, bool> suits)
            where T : class
        {
            // Without a list the comparison is false, so the request passes and the slots are
            // emptied.
            if (wanted?.Length > slots)
                throw new Refusal(APIExceptionConstants.INVALID_NUMBER);
            // Holds the worn pieces that no slot has claimed yet. With [A, B] worn and [B, A]
            // wanted, both are claimed and nothing is put back.
            List<T> former = [.. (worn ?? []).OfType<T>()];
            var now = new T?[slots];
            for (var slot = 0; slot < slots; slot++)
            {
                if (wanted?.ElementAtOrDefault(slot) is not { Length: > 0 } id)
                    continue;
                var replaced = worn?.ElementAtOrDefault(slot);
                var kept = former.Find(x => idOf(x) == id);
                if (kept is not null)
                    former.Remove(kept);
                // A piece that stays in its slot isn't tested again, but one that moves must suit
                // the new slot.
                if (kept is not null && kept != replaced && !suits(kept, slot))
                    throw new Refusal(APIExceptionConstants.NOT_FOUND);
                now[slot] = kept ?? PutOn(id, slot, replaced);
            }
            former.ForEach(wardrobe.PutBack);
            return now;

            T PutOn(string id, int slot, T? replaced)
            {
                if (take(id) is not { } next || !suits(next, slot))
                    throw new Refusal(APIExceptionConstants.NOT_FOUND);
                // Pieces of other types have no level to check here and take over no training.
                if (next is not CommonEquipable piece)
                    return next;
                // Applies to newly taken pieces alone, since kept ones don't come through here.
                // The training then comes from the piece that was in this same slot.
                if (!EquipRules.CanWearLevel(rank, piece.GetStatPreset(presets).Level))
                    throw new Refusal(APIExceptionConstants.NOT_ALLOWED);
                (replaced as CommonEquipable)?.MoveTrainingTo(piece, request.TransferPeculiarityRank, request.TransferHistoryNatureLevel);
                return next;
            }
        }
    }
}
