using Brindle.Battle;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A player's characters with their equipment, and the unused equipment. It keeps every piece in exactly one place.</summary>
internal sealed class Wardrobe(Call call)
{
    private readonly Player player = call.Player;
    private readonly World world = call.World;

    private IModelMultiContainerProvider Catalogues => call.Content.Catalogues;

    /// <summary>A character with its equipment. Save it after a change.</summary>
    public MonsterInstance Character(string? name)
    {
        if (string.IsNullOrEmpty(name) || world.Find<MonsterInstance>(player.Uid, name) is not { } character)
            throw new Refusal(APIExceptionConstants.NOT_FOUND);
        character.CacheAllSingletonsIfNeeded(Catalogues);
        return character;
    }

    public void Save(MonsterInstance character)
    {
        FirstRoll.End(player.Uid, world);
        world.Store(player.Uid, character, character.ModelType);
    }

    /// <summary>The piece that the character wears there: its postcard, its main accessory, or the sub-accessory of this slot.</summary>
    public static CommonEquipable Worn(MonsterInstance character, bool postCard, bool accessory, int? subAccessory) =>
        (postCard, accessory, subAccessory) switch
        {
            (true, false, null) => Trainable(character.PostCard),
            (false, true, null) => Trainable(character.MainAccessory),
            (false, false, >= 0 and var slot) => Trainable(character.SubAccessories?.ElementAtOrDefault(slot)),
            _ => throw new Refusal(APIExceptionConstants.NOT_FOUND),
        };

    /// <summary>Refuses missing pieces, and common ones, which can't be trained.</summary>
    public static T Trainable<T>(T? piece)
        where T : CommonEquipable =>
        piece is null || EquipRules.IsCommon(piece) ? throw new Refusal(APIExceptionConstants.NOT_FOUND) : piece;

    public PostCardInstance? TakePostCard(string name)
    {
        var card = world.Find<PostCardInstance>(player.Uid, name);
        card?.CacheSingletonIfNeeded(Catalogues);
        if (card is not null)
            world.Delete<PostCardInstance>(player.Uid, name);
        return card;
    }

    public AccessoryInstance? TakeAccessory(string id)
    {
        var piece = TakeCommon(Stock.CommonAccessories, id) ? new() { ID = id, ModelType = id } : Take<AccessoryInstance>(id);
        piece?.CacheSingletonIfNeeded(Catalogues);
        return piece;
    }

    public SubAccessoryInstance? TakeSubAccessory(string id)
    {
        var piece = TakeCommon(Stock.CommonSubAccessories, id) ? new() { ID = id, ModelType = id } : Take<SubAccessoryInstance>(id);
        piece?.CacheSingletonIfNeeded(Catalogues);
        return piece;
    }

    public SpiritInstance? TakeSpirit(string id)
    {
        var spirit = Take<SpiritInstance>(id);
        spirit?.CacheSingletonIfNeeded(Catalogues);
        return spirit;
    }

    public void PutBack(object piece)
    {
        switch (piece)
        {
            case PostCardInstance x: world.Store(player.Uid, x, x.ModelType); break;
            case AccessoryInstance x when EquipRules.IsCommon(x): player.Add(Stock.CommonAccessories, x.ModelType, 1); break;
            case AccessoryInstance x: world.Store(player.Uid, x, x.ID); break;
            case SubAccessoryInstance x when EquipRules.IsCommon(x): player.Add(Stock.CommonSubAccessories, x.ModelType, 1); break;
            case SubAccessoryInstance x: world.Store(player.Uid, x, x.ID); break;
            case SpiritInstance x: world.Store(player.Uid, x, x.ID); break;
            default: throw new ArgumentException($"Nobody wears a {piece.GetType().Name}.");
        }
    }

    private bool TakeCommon(Stock stock, string name)
    {
        if (player.Amount(stock, name) < 1)
            return false;
        player.Add(stock, name, -1);
        return true;
    }

    private T? Take<T>(string id)
        where T : class
    {
        var piece = world.Find<T>(player.Uid, id);
        if (piece is not null)
            world.Delete<T>(player.Uid, id);
        return piece;
    }
}
