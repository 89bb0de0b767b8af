/*
 * Finds equipment in the sample player's inventory and wraps it in the details objects that the
 * equipment screens expect. Most lookups go through Wearer, which picks the first character that
 * meets a condition; the piece is then read from that character. Jewel and Ghost may change the
 * inventory's characters, because they put a piece on when no fitting one is worn. The methods
 * that return arrays add callbacks that do nothing, so a screen can call them without any effect.
 */
using Autofac;
using Brindle;
using Brindle.Battle;

namespace Nightlore;

/// <summary>Pieces that the sample player's characters wear, for the screens that must be handed one.</summary>
internal static class SampleEquipment
{
    /// <summary>
    /// The casts give each lambda its exact delegate type, which an array of objects cannot supply.
    /// </summary>
    public static object?[] PostCard(IComponentContext services) =>
        [Card(services), (Action<TransferEquipmentMessage>)(static _ => { }), (Action<PostCardInstanceDetails, bool>)(static (_, _) => { })];

    public static object?[] Accessory(AccessoryInstanceDetails accessory) =>
        [accessory, -1, (Action<AccessoryInstanceDetails, int, bool>)(static (_, _, _) => { }), (Action<TransferEquipmentMessage, int>)(static (_, _) => { })];

    public static object?[] Spirit(IComponentContext services) =>
        [Ghost(services), 0, (Action<SpiritInstanceDetails, int, bool>)(static (_, _, _) => { }),
            (Action<SpiritInstanceDetails?, SpiritInstanceDetails?, int>)(static (_, _, _) => { })];

    /// <summary>
    /// Picks a character who wears a card whose link target is that same character. A character
    /// without a card yields null here and is passed over, so the card read below is there.
    /// </summary>
    public static PostCardInstanceDetails Card(IComponentContext services)
    {
        var holder = Wearer(services, static x => x.PostCard?.PostCard?.LinkTarget == x.ModelType);
        return new(Player(services).Rank, holder, holder.PostCard!, Catalogue(services));
    }

    /// <summary>Returns an accessory that can be trained: a character puts it on for the picture.</summary>
    public static MainAccessoryInstanceDetails Jewel(IComponentContext services)
    {
        var inventory = services.Resolve<INLInventoryProvider>();
        var catalogue = Catalogue(services);
        // Only a character for whom some accessory suits will do, so the search for the best one
        // below cannot come up empty.
        var holder = Wearer(services, x => inventory.GetAccessories().Any(y => Suits(x, y)));
        // A worn accessory stays if it is not common and has at least rarity R. With none, a
        // common one or one below R, the rarest that suits is put on instead.
        if (holder.MainAccessory is not { } worn || EquipRules.IsCommon(worn) || worn.Accessory!.Rarity < AccessoryRarity.R)
        {
            var transaction = (INLInventoryTransactionEquip)inventory.BeginTransaction("gallery");
            transaction.Equip(holder, inventory.GetAccessories().Where(x => Suits(holder, x)).MaxBy(static x => x.Accessory!.Rarity), false);
        }
        // Reads the accessory from the holder again, since it may have just been put on.
        return new(Player(services).Rank, holder, holder.MainAccessory!, catalogue);

        static bool Suits(MonsterInstance character, AccessoryInstance x) =>
            !EquipRules.IsCommon(x) && x.Accessory!.Rarity >= AccessoryRarity.R && EquipRules.Suits(character.Monster!, x.Accessory);
    }

    /// <summary>
    /// A comparison with null is false, so a character without an accessory is passed over and the
    /// one read below exists.
    /// </summary>
    public static MainAccessoryInstanceDetails Common(IComponentContext services)
    {
        var holder = Wearer(services, static x => x.MainAccessory?.Accessory?.Rarity < AccessoryRarity.R);
        return new(Player(services).Rank, holder, holder.MainAccessory!, Catalogue(services));
    }

    /// <summary>Returns a ghost that a character carries. If there is none yet, a character gets a free one.</summary>
    public static SpiritInstanceDetails Ghost(IComponentContext services)
    {
        var inventory = services.Resolve<INLInventoryProvider>();
        // True sorts before false, so characters who carry a spirit come first. If nobody does,
        // the sort keeps the order and the first character is taken.
        var holder = inventory.GetMonsters().OrderByDescending(static x => x.Spirit?.Any(static y => y is not null) == true).First();
        holder.Spirit ??= new SpiritInstance?[MonsterInstance.MAX_SPIRITS];
        // Only the first place counts. A character who carries a spirit in the second place alone
        // gets another one in the first.
        holder.Spirit[0] ??= inventory.GetSpirits().First();
        holder.CacheAllSingletonsIfNeeded(Catalogue(services));
        return new(holder, holder.Spirit[0]!, Catalogue(services).BattleStatsProvider);
    }

    /// <summary>Returns cards for the character who holds the sample's card.</summary>
    public static PostCardInstanceDetails[] OtherCards(IComponentContext services)
    {
        // The holder comes from Card, and every unworn card is wrapped as if for that holder.
        var (card, inventory) = (Card(services), services.Resolve<INLInventoryProvider>());
        return [.. inventory.GetPostCards(includeEquipped: false)
            .Select(x => new PostCardInstanceDetails(Player(services).Rank, card.Mi, x, Catalogue(services)))];
    }

    public static ListModel<AccessoryInstanceDetails> OtherJewels(IComponentContext services)
    {
        // Keeps only accessories of the type that the holder's model wears. Rarity is not looked
        // at, so common ones are in the list too.
        var jewel = Jewel(services);
        return new([.. services.Resolve<INLInventoryProvider>().GetAccessories().Where(x => x.Accessory!.Type == jewel.Mi!.Monster!.AccessoryType)
            .Select(x => new MainAccessoryInstanceDetails(Player(services).Rank, jewel.Mi, x, Catalogue(services)))]);
    }

    public static PlayerProfile Player(IComponentContext services) => services.Resolve<PlayerProfile>();

    public static IModelMultiContainerProvider Catalogue(IComponentContext services) => services.Resolve<IModelMultiContainerProvider>();

    /// <summary>
    /// Fills in the cached models of all characters first, because conditions may read them, as
    /// Suits does with Monster. Throws if no character meets the condition.
    /// </summary>
    private static MonsterInstance Wearer(IComponentContext services, Func<MonsterInstance, bool> wears)
    {
        var all = services.Resolve<INLInventoryProvider>().GetMonsters().ToList();
        all.ForEach(x => x.CacheAllSingletonsIfNeeded(Catalogue(services)));
        return all.First(wears);
    }
}
