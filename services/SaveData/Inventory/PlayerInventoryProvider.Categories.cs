/*
 * Answers for each category how much of a key the player has, adds to it and lists its keys, by
 * way of three dictionaries of functions under the category's name. InitializePlayerDataAccessors
 * fills them and has to run first; until then every amount reads as 0. Plain categories share one
 * set of functions over a table of counts, while others get their own, because their amount is a
 * sum, is shared with another category or is counted from owned pieces. Those last ones demand a
 * particular key type and throw on another.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>How each category reads, grows and lists its keys. All of them look at the player's tables as they are at the moment of the call.</summary>
public sealed partial class PlayerInventoryProvider
{
    private readonly Dictionary<string, Func<IInventoryKey, long>> get = [];
    /// <summary>
    /// Ordered, so that keys are listed in the order of registration; replacing an entry keeps its
    /// place.
    /// </summary>
    private readonly OrderedDictionary<string, Func<List<IInventoryKey>>> allKeys = [];
    private readonly Dictionary<string, Action<IInventoryKey, long>> add = [];

    private Dictionary<string, long> Currencies => Owned.AmountsOf(Belonging.Currencies);
    private Dictionary<string, long> Tickets => Owned.AmountsOf(Belonging.Tickets);
    private Dictionary<string, long> ImproveItems => Owned.AmountsOf(Belonging.ImproveItems);
    private Dictionary<string, long> MaestroBrushTokens => Owned.AmountsOf(Belonging.MaestroBrushTokens);

    /// <summary>
    /// A missing or unknown category reads as 0, but a known one may still throw if the key has the
    /// wrong type.
    /// </summary>
    private long GetStored(IInventoryKey key) => key.Category is { } category && get.TryGetValue(category, out var read) ? read(key) : 0;

    private void InitializePlayerDataAccessors()
    {
        // The plain functions come first, because the assignments further down replace some of
        // them. In the other order the plain ones would win, and sums such as the shared brushes
        // would be lost.
        foreach (var kind in Belonging.All)
            Counted(kind.Category, () => Owned.AmountsOf(kind));
        Counted(InventoryCategory.Gems, () => Owned.Gems);
        Counted(InventoryCategory.Awks, () => Owned.Awakenings);
        Counted(InventoryCategory.TotalGems, () => Owned.AllGems);
        Counted(InventoryCategory.CommonAccessory, () => Owned.CommonAccessories);
        Counted(InventoryCategory.CommonSubAccessory, () => Owned.CommonSubAccessories);

        get[InventoryCategory.Currencies] = GetPlayerCurrencyAmount;
        add[InventoryCategory.Currencies] = AddPlayerCurrencyAmount;
        allKeys[InventoryCategory.Currencies] = AllCurrencyKeys;
        // For these three only the reading is replaced: shared stock counts when asked for, while
        // adding still goes to the key's own table.
        get[InventoryCategory.MaestroBrushTokens] = GetMaestroBrushTokens;
        get[InventoryCategory.ImproveItems] = GetImproveItemsAmount;
        get[InventoryCategory.Tickets] = GetPlayerTicketsAmount;

        // Both names lead to the same functions. Only one gets a list, or each trade would be
        // listed twice.
        get[InventoryCategory.Shops] = get[InventoryCategory.Shop] = GetPlayerShopAmount;
        add[InventoryCategory.Shops] = add[InventoryCategory.Shop] = AddAmountToPlayerShop;
        allKeys[InventoryCategory.Shops] = AllShopKeys;

        // From here on only reading is set: these amounts are counted from the pieces or taken
        // from the player's data, so there is no counter to add to.
        get[InventoryCategory.Mobs] = GetPlayerMobOwnershipAmount;
        get[InventoryCategory.PostCards] = GetPlayerPostCardOwnershipAmount;
        get[InventoryCategory.Accessories] = key => SumOwnershipsByModel(Ownership(key), Owned.Accessories.Values);
        get[InventoryCategory.SubAccessories] = key => SumOwnershipsByModel(Ownership(key), Owned.SubAccessories.Values);
        get[InventoryCategory.Spirits] = GetPlayerSpiritOwnershipAmount;
        get[InventoryCategory.SpiritFamily] = GetPlayerSpiritFamilyOwnershipAmount;
        get[InventoryCategory.Player] = GetPlayerDataAmounts;
    }

    /// <summary>
    /// Takes a function instead of the table, so that each call fetches the current one and none is
    /// held on to after it was replaced.
    /// </summary>
    private void Counted(string category, Func<Dictionary<string, long>> table)
    {
        get[category] = key => table().GetValueOrDefault(key.Key!);
        add[category] = (key, amount) => table().AddToLongCount(key.Key!, amount);
        // The keys are copied into a new list, so the table may change while the caller walks
        // through it.
        allKeys[category] = () => [.. table().Keys.Select(x => (IInventoryKey)new InventoryKey(category, x))];
    }

    private long GetPlayerCurrencyAmount(IInventoryKey key) =>
        key.Key == Constants.TOTAL_STONES ? Owned.TotalStones : Currencies.GetValueOrDefault(key.Key!);

    /// <summary>The purse of all stones is a sum: nothing is added to it as such.</summary>
    private void AddPlayerCurrencyAmount(IInventoryKey key, long amount)
    {
        if (key.Key != Constants.TOTAL_STONES)
            Currencies.AddToLongCount(key.Key!, amount);
    }

    private List<IInventoryKey> AllCurrencyKeys()
    {
        List<IInventoryKey> keys = [.. Currencies.Keys.Select(static x => (IInventoryKey)new InventoryKey(InventoryCategory.Currencies, x))];
        // The sum has no entry of its own in the table, so it is added by hand, and only if there
        // is a stone at all.
        if (Owned.TotalStones > 0)
            keys.Add(InventoryKeys.TotalStones);
        return keys;
    }

    /// <summary>
    /// The shared brushes count only if the key's Extra asks for them: with 3 tokens for the card
    /// and 10 shared brushes, the answer is 13 with it and 3 without.
    /// </summary>
    private long GetMaestroBrushTokens(IInventoryKey key) =>
        MaestroBrushTokens.GetValueOrDefault(key.Key!)
            + (key is InventoryKey { Extra: Constants.TOTAL_MAESTRO_BRUSH_TOKENS } ? ImproveItems.GetValueOrDefault(SharedStock.MaestroBrush) : 0);

    /// <summary>
    /// The same sum from the other side: asked for shared brushes with a postcard in Extra, it adds
    /// that card's own tokens, 10 + 3 = 13.
    /// </summary>
    private long GetImproveItemsAmount(IInventoryKey key) => ImproveItems.GetValueOrDefault(key.Key!)
        + (key is InventoryKey { Key: SharedStock.MaestroBrush, Extra: string postCard } ? MaestroBrushTokens.GetValueOrDefault(postCard) : 0);

    /// <summary>
    /// The general SSR hammer stands in for each specific one. With 5 general ones, hammers held 2
    /// and 1 times read 7 and 6, so these amounts must not be added up: there are 8 in all.
    /// </summary>
    private long GetPlayerTicketsAmount(IInventoryKey key) =>
        Tickets.GetValueOrDefault(key.Key!) + (SharedStock.IsSpecificHammer(key.Key) ? Tickets.GetValueOrDefault(Constants.HAMMER_SSR) : 0);

    private long GetPlayerShopAmount(IInventoryKey key)
    {
        var trade = Trade(key);
        // A shop or trade without an entry reads as 0.
        return Owned.Shops.GetValueOrDefault(trade.Key!)?.GetValueOrDefault(trade.Trade!) ?? 0;
    }

    private void AddAmountToPlayerShop(IInventoryKey key, long amount)
    {
        var trade = Trade(key);
        // Only a shop that already has a table takes an amount; none is created here.
        if (amount != 0 && Owned.Shops.TryGetValue(trade.Key!, out var shop))
            shop.AddToLongCount(trade.Trade!, amount);
    }

    private List<IInventoryKey> AllShopKeys() =>
        [.. Owned.Shops.SelectMany(static shop => shop.Value.Keys.Select(trade => (IInventoryKey)new InventoryExchangeShopKey(shop.Key, trade)))];

    private long GetPlayerMobOwnershipAmount(IInventoryKey key)
    {
        var asked = Ownership(key);
        // Without a copy the sum is 0, however many tokens there are.
        return Owned.Monsters.Values.Where(x => x.ModelType == asked.Key).Sum(x => CountWithAwakenings(asked, x.Awakening));
    }

    /// <summary>Free ones, and those that characters hold.</summary>
    private long GetPlayerPostCardOwnershipAmount(IInventoryKey key)
    {
        var asked = Ownership(key);
        // A character without a card yields null here, which matches no card's name.
        return Owned.PostCards.Values.Concat(Owned.Monsters.Values.Select(static x => x.PostCard))
            .Where(x => x?.ModelType == asked.Key).Sum(x => CountWithAwakenings(asked, x!.Awakening));
    }

    /// <summary>
    /// What one copy is worth: awakened twice, with 5 tokens at hand, it counts 1, 3 with
    /// awakenings, or 8 with tokens as well.
    /// </summary>
    private long CountWithAwakenings(InventoryOwnershipKey asked, int awakening) => 1
        + (asked.IncludeAwakenings ? awakening : 0)
        + (asked.IncludeAwkTokens ? GetAmount(InventoryCategory.AwkTokens, asked.Key!) : 0);

    /// <summary>
    /// Each piece counts as one; the key's awakening flags have no effect here.
    /// </summary>
    private static long SumOwnershipsByModel(InventoryOwnershipKey asked, IEnumerable<CommonEquipable> owned) => owned.LongCount(x => x.ModelType == asked.Key);

    private long GetPlayerSpiritOwnershipAmount(IInventoryKey key)
    {
        var asked = SpiritKey(key);
        // The key may name a spirit's model or its whole family; rarity is not looked at.
        return AllSpirits().LongCount(x => x.ModelType == asked.Key || x.Spirit?.FamilyName == asked.Key);
    }

    private long GetPlayerSpiritFamilyOwnershipAmount(IInventoryKey key)
    {
        var asked = SpiritKey(key);
        // Family and rarity must both match, and a spirit whose model isn't found is left out.
        return AllSpirits().LongCount(x => x.Spirit is { } spirit && spirit.FamilyName == asked.Key && spirit.Rarity == asked.Rarity);
    }

    private IEnumerable<SpiritInstance> AllSpirits()
    {
        foreach (var spirit in GetSpirits().Concat(GetEquippedSpirits()))
        {
            // Has to come before the spirit is handed out, since the counts read the family and
            // rarity from its model.
            spirit.CacheSingletonIfNeeded(Models);
            yield return spirit;
        }
    }

    private long GetPlayerDataAmounts(IInventoryKey key) => key.Key switch
    {
        nameof(PlayerDataService.TotalPower) => GetPlayerDataTotalPowerAmount(),
        nameof(PlayerDataService.Rank) => Player.Rank,
        nameof(PlayerDataService.VipLevel) => Player.VipLevel,
        _ => throw new ArgumentException("We are trying to get a player data amount but the key is not a player data key"),
    };

    /// <summary>The server's figure, with every character that a transaction changes weighed anew.</summary>
    private long GetPlayerDataTotalPowerAmount()
    {
        var total = Player.TotalPower;
        if (transactions.Count == 0)
            return total;
        // A set, so that a character changed by several transactions is weighed once.
        var changed = new HashSet<string>();
        foreach (var transaction in transactions)
            transaction.GetSnapshotIDs<MonsterInstance>(changed);
        if (changed.Count == 0)
            return total;

        // Fetched once and used for both weighings, so that the difference comes from the
        // character alone.
        var (campus, buffs) = (campusStatBonusProvider.GetCampusStatBonus(), relationshipBuffsProvider.Buffs);
        foreach (var id in changed)
        {
            // Takes out the stored weight and puts in the latest. From a total of 1000, a
            // character going from 200 to 250 gives 1050, and a deleted one 800. A new one has
            // nothing stored and takes out 0.
            total -= PowerOf(Owned.Monsters.GetValueOrDefault(id));
            // The result can be ignored: a deleted character leaves null, which weighs 0.
            _ = TryFindLatestChangeInTransaction<MonsterInstance>(id, out var latest);
            total += PowerOf(latest);
        }
        return total;

        long PowerOf(MonsterInstance? character)
        {
            if (character is null)
                return 0;
            character.CacheAllSingletonsIfNeeded(Models);
            return character.Power(Player.Rank, Models.BattleStatsProvider, buffs, 0, campus);
        }
    }

    /// <summary>
    /// A plain InventoryKey throws even if its category is right, since it can't say whether
    /// awakenings and tokens count.
    /// </summary>
    private static InventoryOwnershipKey Ownership(IInventoryKey key) => key is InventoryOwnershipKey ownership
        ? ownership
        : throw new ArgumentException("We are trying to get ownership amounts but the key is not a InventoryOwnershipKey key");

    private static SpiritOwnershipKey SpiritKey(IInventoryKey key) =>
        key is SpiritOwnershipKey spirit ? spirit : throw new ArgumentException($"Spirits are counted by a {nameof(SpiritOwnershipKey)}, not by {key}");

    /// <summary>
    /// A trade needs two names, the shop's and its own, which only this key type carries.
    /// </summary>
    private static InventoryExchangeShopKey Trade(IInventoryKey key) =>
        key is InventoryExchangeShopKey trade ? trade : throw new ArgumentException("We are trying to get a shop amount but the key is not a shop key");
}
