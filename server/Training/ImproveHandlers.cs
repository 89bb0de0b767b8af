/*
 * Sells improvements for characters and for the pieces they wear. Each handler finds its target
 * through a Wardrobe and gives Improvement.Buy two functions, one for the cost and one for the
 * change. Afterwards it updates the records that belong to the improvement and saves the
 * character. Pieces are stored within their wearer, so their handlers also load and save a
 * character.
 */
using Duskmere;

namespace Nightlore.Server;

internal sealed class ImproveCharacterHandler : RequestHandler<ImproveCharacterRequest, ImproveResponse>
{
    public override ImproveResponse Answer(ImproveCharacterRequest request, Call call)
    {
        var wardrobe = new Wardrobe(call);
        var character = wardrobe.Character(request.Character);
        // Noted before Buy changes the character, because the deed and the notice below need the
        // old values.
        var (level, awakening) = (Tables.CharLevel(character.Xp), character.Awakening);
        Improvement.Buy(call.Player, () => Tables.CostToImproveCharacter(character, request), () => character.ApplyChange(request));
        // Counts gained levels, not purchases: from level 10 to 13 adds 3.
        call.Player.Did(Deed.RaiseCharacterLevel, Tables.CharLevel(character.Xp) - level);
        call.Player.Add(Stock.Awks, character.ModelType, request.AwkToAdd);
        Notice.TellIfAwake(call, call.Player, character, awakening);
        wardrobe.Save(character);
        return new();
    }
}

/// <summary>
/// Trains potential, where the last step may go past the maximum and the outcome is therefore
/// checked against a computed limit.
/// </summary>
internal sealed class ImproveCharacterPotentialHandler : RequestHandler<ImproveCharacterPotentialRequest, ImproveResponse>
{
    public override ImproveResponse Answer(ImproveCharacterPotentialRequest request, Call call)
    {
        var (wardrobe, player) = (new Wardrobe(call), call.Player);
        var character = wardrobe.Character(request.Character);
        // No step begins at the maximum, but the last one may exceed it.
        var (before, maximum) = (character.Potential, character.CurrentMaxPotential(player.Rank));
        // The last step can start at maximum - 1 at the latest. With a maximum of 100 and a gain
        // of 3 there, the limit is 99 + 3 = 102.
        var highestPotential = maximum - 1 + Tables.PotentialToGain(maximum - 1, maximum, request.TrainingClass);
        // The change counts as successful if ApplyChange agrees, the potential really rose and it
        // is within the limit.
        Improvement.Buy(
            player, () => Tables.CostToImproveCharacterPotential(request),
            () => character.ApplyChange(request, player.Rank) && character.Potential > before && character.Potential <= highestPotential);
        player.Did(Deed.RaisePotential, request.PotentialToAdd);
        // The deeds overlap: class B or A counts for all three, S for the first alone, and any
        // other class for the first two.
        if (request.TrainingClass != PotentialTrainingClass.S)
            player.Did(Deed.RaisePotentialWithDrink, request.PotentialToAdd);
        if (request.TrainingClass is PotentialTrainingClass.B or PotentialTrainingClass.A)
            player.Did(Deed.RaisePotentialWithDrinkB, request.PotentialToAdd);
        wardrobe.Save(character);
        return new();
    }
}

/// <summary>
/// Improves the postcard that the character in HeldBy wears. The price that Buy returns is used
/// again afterwards to see which orbs were spent.
/// </summary>
internal sealed class ImprovePostCardHandler : RequestHandler<ImprovePostCardRequest, ImproveResponse>
{
    public override ImproveResponse Answer(ImprovePostCardRequest request, Call call)
    {
        var (wardrobe, presets) = (new Wardrobe(call), call.Content.Catalogues.BattleStatsProvider);
        var character = wardrobe.Character(request.HeldBy);
        // Postcards are compared by model type, not by ID. If another card or none is worn,
        // Trainable gets null.
        var card = Wardrobe.Trainable(character.PostCard?.ModelType == request.PostCard ? character.PostCard : null);
        var price = Improvement.Buy(
            call.Player, () => Tables.CostToImprovePostCard(card, request, presets), () => card.ApplyChange(request, call.Player.Rank, presets));
        call.Player.Add(Stock.Awks, card.ModelType, request.AwkToAdd);
        Improvement.Remember(call.Player, request, card);
        call.Player.Did(Deed.RaisePostCardPeculiarity, request.PeculiarityRanksToAdd);
        // Without improvement items in the price the comparison with null is false, so no deed is
        // counted.
        if (price.ImproveItems?.GetValueOrDefault(ImproveItemName.DragonEvoOrb) > 0)
            call.Player.Did(Deed.AwakenPostCardWithDragonOrb);
        if (price.ImproveItems?.GetValueOrDefault(ImproveItemName.DivineEvoOrb) > 0)
            call.Player.Did(Deed.AwakenPostCardWithDivineOrb);
        wardrobe.Save(character);
        return new();
    }
}

/// <summary>
/// Follows the same path as the postcard handler, but finds the piece by its ID and counts no deeds
/// or awakenings.
/// </summary>
internal sealed class ImproveAccessoryHandler : RequestHandler<ImproveAccessoryRequest, ImproveResponse>
{
    public override ImproveResponse Answer(ImproveAccessoryRequest request, Call call)
    {
        var (wardrobe, presets) = (new Wardrobe(call), call.Content.Catalogues.BattleStatsProvider);
        var character = wardrobe.Character(request.HeldBy);
        var accessory = Wardrobe.Trainable(character.MainAccessory?.ID == request.Accessory ? character.MainAccessory : null);
        Improvement.Buy(
            call.Player, () => Tables.CostToImproveAccessory(accessory, request, presets), () => accessory.ApplyChange(request, call.Player.Rank, presets));
        // Comes after Buy, so it gets the accessory with its new values.
        Improvement.Remember(call.Player, request, accessory);
        wardrobe.Save(character);
        return new();
    }
}

/// <summary>
/// Differs from the main accessory in the search, since a character can wear several of these.
/// </summary>
internal sealed class ImproveSubAccessoryHandler : RequestHandler<ImproveSubAccessoryRequest, ImproveResponse>
{
    public override ImproveResponse Answer(ImproveSubAccessoryRequest request, Call call)
    {
        var (wardrobe, presets) = (new Wardrobe(call), call.Content.Catalogues.BattleStatsProvider);
        var character = wardrobe.Character(request.HeldBy);
        // Slots may be empty, so null entries are skipped before IDs are compared. Without a match
        // Trainable gets null.
        var accessory = Wardrobe.Trainable(character.SubAccessories?.FirstOrDefault(x => x is not null && x.ID == request.SubAccessory));
        Improvement.Buy(
            call.Player, () => Tables.CostToImproveSubAccessory(accessory, request, presets), () => accessory.ApplyChange(request, call.Player.Rank, presets));
        Improvement.Remember(call.Player, request, accessory);
        wardrobe.Save(character);
        return new();
    }
}
