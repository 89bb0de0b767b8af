/*
 * Moves equipment and gems between the free inventory and the characters, and records each move in
 * this transaction. A unique piece that is put on loses its free record and lives on inside the
 * character's snapshot; taking it off creates the free record again. Common pieces and gems are
 * only counted, so they are consumed and returned as amounts. The public methods pick the slot and
 * leave the work to PutOn, TakeOff or ChangeGem, which call RequireOwnCopy before they move
 * anything. Settle then ends the transaction if the step failed and the caller asked for that.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Equipment that goes on characters and comes off. See <see cref="INLInventoryTransactionEquip"/>.</summary>
public sealed partial class PlayerInventoryTransaction
{
    /// <summary>
    /// Both the limit for a socket's index and the length to which ChangeGem fills up a list of
    /// gems.
    /// </summary>
    private const int GemSlots = MonsterInstance.MAX_GEMS_IN_ANYTHING;

    /// <summary>
    /// The lambda runs only after PutOn has checked the character for null.
    /// </summary>
    public bool Equip(MonsterInstance? instance, PostCardInstance? postcard, bool disposeOnFailure) =>
        Settle(PutOn(instance, postcard, instance?.PostCard, x => instance!.PostCard = x), disposeOnFailure);

    public bool Equip(MonsterInstance? instance, AccessoryInstance? accessory, bool disposeOnFailure) =>
        Settle(PutOn(instance, accessory, instance?.MainAccessory, x => instance!.MainAccessory = x), disposeOnFailure);

    /// <exception cref="APIClientException">The piece is too far above the player's rank.</exception>
    public bool Equip(MonsterInstance? instance, SubAccessoryInstanceDetails? subAccessoryDetails, int index, bool disposeOnFailure)
    {
        // Null details don't match this pattern; they go on to PutOn, which returns false for a
        // missing piece.
        if (subAccessoryDetails is { CanEquip: false })
        {
            throw new APIClientException(
                $"Should not equip accessories that are more than {Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP} levels above the user",
                "LevelTooLowToEquipSubAccessory");
        }
        // A missing array is created on the character itself, so that the lambda writes to slots
        // that its snapshot will include.
        var slots = instance is null ? null : instance.SubAccessories ??= new SubAccessoryInstance?[SubAccessoryInstance.MAX_SUBACCESSORY_SLOTS];
        // HasSlot has to come first: it keeps a bad index or a null array from being read.
        return Settle(HasSlot(slots, index) && PutOn(instance, subAccessoryDetails?.Instance, slots![index], x => slots[index] = x), disposeOnFailure);
    }

    public bool Equip(MonsterInstance? instance, SpiritInstance? spirit, int index, bool disposeOnFailure)
    {
        var slots = instance is null ? null : instance.Spirit ??= new SpiritInstance?[SpiritInstance.MAX_SPIRITS_SLOTS];
        return Settle(HasSlot(slots, index) && PutOn(instance, spirit, slots![index], x => slots[index] = x), disposeOnFailure);
    }

    /// <summary>
    /// Callers that take off several pieces pass dontCreateMonSnapshot and record the character
    /// once at the end, as UnequipMany does.
    /// </summary>
    public bool Unequip(MonsterInstance? instance, PostCardInstance? postcard, bool disposeOnFailure, bool dontCreateMonSnapshot = false) =>
        Settle(TakeOff(instance, postcard, instance?.PostCard, () => instance!.PostCard = null, dontCreateMonSnapshot), disposeOnFailure);

    public bool Unequip(MonsterInstance? instance, AccessoryInstance? mainAccessory, bool disposeOnFailure, bool dontCreateMonSnapshot = false) =>
        Settle(TakeOff(instance, mainAccessory, instance?.MainAccessory, () => instance!.MainAccessory = null, dontCreateMonSnapshot), disposeOnFailure);

    public bool Unequip(MonsterInstance? instance, SubAccessoryInstance? subAccessory, int index, bool disposeOnFailure, bool dontCreateMonSnapshot = false)
    {
        // No array is created here: without one there is nothing to take off, and HasSlot returns
        // false.
        var slots = instance?.SubAccessories;
        return Settle(HasSlot(slots, index)
            && TakeOff(instance, subAccessory, slots![index], () => slots[index] = null, dontCreateMonSnapshot), disposeOnFailure);
    }

    public bool Unequip(MonsterInstance? instance, SpiritInstance? spirit, int index, bool disposeOnFailure, bool dontCreateMonSnapshot = false)
    {
        var slots = instance?.Spirit;
        return Settle(HasSlot(slots, index) && TakeOff(instance, spirit, slots![index], () => slots[index] = null, dontCreateMonSnapshot), disposeOnFailure);
    }

    /// <summary>
    /// The single | takes off the spirits even if equipment has already come off.
    /// </summary>
    public bool UnequipAll(MonsterInstance? instance, bool disposeOnFailure) =>
        UnequipMany(instance, disposeOnFailure, x => TakeOffEquipment(x) | TakeOffSpirits(x));

    public bool UnequipAllEquipment(MonsterInstance? instance, bool disposeOnFailure) => UnequipMany(instance, disposeOnFailure, TakeOffEquipment);

    public bool UnequipAllSpirits(MonsterInstance? instance, bool disposeOnFailure) => UnequipMany(instance, disposeOnFailure, TakeOffSpirits);

    public bool Equip(MonsterInstance? instance, CommonEquipable? equipable, Gem gem, int index, bool disposeOnFailure) =>
        Settle(ChangeGem(instance, equipable, index, gem.Name), disposeOnFailure);

    public bool UnequipGem(MonsterInstance? instance, CommonEquipable? equipable, int index, bool disposeOnFailure) =>
        Settle(ChangeGem(instance, equipable, index, ""), disposeOnFailure);

    public bool MergeSpirit(MonsterInstance? instance, SpiritInstance spiritToUpgrade, SpiritInstance?[] spiritsToSacrifice, bool disposeOnFailure)
    {
        // Only a spirit that this character wears can be upgraded. The one found in the slot may
        // be another object than the one passed in.
        if (instance is null || WornBy(instance, spiritToUpgrade) is not { } carried)
            return Settle(false, disposeOnFailure);
        RequireOwnCopy(instance, carried, spiritToUpgrade);
        // Merge works on copies, so the caller's spirits stay as they are. Empty places in the
        // array are dropped.
        SpiritInstance[] sacrificed = [.. spiritsToSacrifice.OfType<SpiritInstance>().Select(CopyOf)];
        foreach (var spirit in sacrificed.Append(carried))
            spirit.CacheSingletonIfNeeded(inventoryProvider.Models);
        // Every sacrificed spirit must still be found as a free one before Merge runs. If Merge
        // returns null, no snapshot is made.
        if (!sacrificed.All(x => inventoryProvider.TryGetSpirit(x.ID, out _)) || EquipRules.Merge(carried, sacrificed) is not { } usedUp)
            return Settle(false, disposeOnFailure);

        foreach (var spirit in sacrificed)
        {
            // What Merge used up is deleted; a spirit that it left over is recorded in its present
            // state.
            if (usedUp.Contains(spirit))
                CreateDeleteSnapshot(spirit);
            else
                CreateSnapshot(spirit);
        }
        // The caller's object gets the new Xp too, as it may not be the one in the slot. The
        // upgraded spirit has no snapshot of its own: it is recorded with its character.
        spiritToUpgrade.Xp = carried.Xp;
        CreateSnapshot(instance);
        return true;
    }

    /// <summary>
    /// Passes the result through, so that each public method can end with it. A success never
    /// disposes.
    /// </summary>
    private bool Settle(bool isDone, bool disposeOnFailure)
    {
        if (!isDone && disposeOnFailure)
            Dispose();
        return isDone;
    }

    /// <summary>Wears a copy of the item, so that later changes don't reach the stored one.</summary>
    private bool PutOn<T>(MonsterInstance? character, T? item, T? worn, Action<T> wear) where T : class
    {
        if (character is null || item is null || !inventoryProvider.TryGetMonster(character.ModelType, out _))
            return false;
        RequireOwnCopy(character);
        // The same common kind is already on, which counts as done. This comes before the stock
        // check because the only one owned may be the one worn, which leaves an amount of 0.
        if (EquipRules.IsCommon(item) && worn is not null && KeyOf(worn) == KeyOf(item))
            return true;
        // A unique piece that a transaction has deleted, for example by putting it on someone,
        // isn't found here and can't be worn twice.
        if (!inventoryProvider.TryGetOwned<T>(KeyOf(item), out _))
            return false;

        // Claims the new piece before the old one is touched: if Consume fails, the character
        // still wears what it wore.
        if (CommonCategoryOf(item) is not { } category)
            CreateDeleteSnapshot(item);
        else if (!Consume(category, KeyOf(item), 1))
            return false;
        if (worn is not null)
            PutBack(worn);
        // The snapshot has to follow this step, or it would record the old piece.
        wear(CopyOf(item));
        CreateSnapshot(character);
        return true;
    }

    private bool TakeOff<T>(MonsterInstance? character, T? item, T? worn, Action clear, bool dontCreateMonSnapshot) where T : class
    {
        if (character is null || item is null || worn is null || !inventoryProvider.TryGetMonster(character.ModelType, out _))
            return false;
        // A unique piece that is found among the free ones isn't on a character. Common ones are
        // exempt, since one of a kind may be worn while others are in stock.
        if (!EquipRules.IsCommon(item) && inventoryProvider.TryGetOwned<T>(KeyOf(item), out _))
            return false;
        RequireOwnCopy(character);
        // What goes back is the piece from the slot; the item passed in serves only for the checks
        // above.
        PutBack(worn);
        clear();
        if (!dontCreateMonSnapshot)
            CreateSnapshot(character);
        return true;
    }

    private void PutBack<T>(T item) where T : class
    {
        // A common piece raises the amount by 1 again. A unique one gets a snapshot, which also
        // replaces its deletion if it was put on earlier.
        if (CommonCategoryOf(item) is { } category)
            ReturnAmount(category, KeyOf(item), 1);
        else
            CreateSnapshot(item);
    }

    private bool UnequipMany(MonsterInstance? character, bool disposeOnFailure, Func<MonsterInstance, bool> takeOff)
    {
        // The steps leave out the character's snapshot, so one is made here, and only if something
        // came off.
        var isDone = character is not null && takeOff(character);
        if (isDone)
            CreateSnapshot(character!);
        return Settle(isDone, disposeOnFailure);
    }

    private bool TakeOffEquipment(MonsterInstance x)
    {
        // The single | tries every piece. An empty slot gives false and doesn't stop the others.
        var isDone = Unequip(x, x.PostCard, false, true) | Unequip(x, x.MainAccessory, false, true);
        for (var i = 0; i < (x.SubAccessories?.Length ?? 0); i++)
            isDone |= Unequip(x, x.SubAccessories![i], i, false, true);
        return isDone;
    }

    private bool TakeOffSpirits(MonsterInstance x)
    {
        var isDone = false;
        for (var i = 0; i < (x.Spirit?.Length ?? 0); i++)
            isDone |= Unequip(x, x.Spirit![i], i, false, true);
        return isDone;
    }

    /// <summary>The list of gems may be shared with other copies of the piece, so it is never written to.</summary>
    /// <param name="gem">Empty to take out what is in the socket.</param>
    private bool ChangeGem(MonsterInstance? character, CommonEquipable? equipable, int index, string gem)
    {
        // A null piece ends here as well, because null matches none of the three types.
        if (equipable is not (PostCardInstance or AccessoryInstance or SubAccessoryInstance))
            throw new ArgumentException("Can't equip gems on this CommonEquipable");
        // Common pieces take no gems: one object stands for all of a kind. The piece must also be
        // worn by this character.
        if (character is null || index is < 0 or >= GemSlots || EquipRules.IsCommon(equipable) || WornBy(character, equipable) is not { } worn)
            return false;
        RequireOwnCopy(character, worn, equipable);
        List<string> gems = [.. worn.Gems ?? []];
        // Fills up with empty sockets, so that any valid index can be written: a list with one gem
        // and index 2 would fail otherwise.
        while (gems.Count < GemSlots)
            gems.Add("");
        var former = gems[index] ?? "";
        // If the socket already holds this gem, no amounts move, but the call still succeeds.
        if (former != gem)
        {
            // The new gem is paid for first, so a failure leaves the socket and the former gem
            // alone. Replacing A by B consumes one B and returns one A; taking out only returns.
            if (gem.Length > 0 && !Consume(InventoryCategory.FreeGems, gem, 1))
                return false;
            if (former.Length > 0)
                ReturnAmount(InventoryCategory.FreeGems, former, 1);
            gems[index] = gem;
        }
        // Both copies need the gems: other code may still hold the piece that was put on, and read them there.
        (worn.Gems, equipable.Gems) = (gems, [.. gems]);
        // The piece is worn, so its gems are recorded with the character and not by a snapshot of
        // their own.
        CreateSnapshot(character);
        return true;
    }

    /// <summary>
    /// Throws if the caller passes the inventory's own objects: only the server's answers may change those, or the transaction that keeps them.
    /// </summary>
    /// <param name="pieces">The equipment that will change, too.</param>
    private void RequireOwnCopy(MonsterInstance character, params ReadOnlySpan<object> pieces)
    {
        // Objects that this transaction keeps are allowed, as its own snapshots may change with
        // it.
        if (inventoryProvider.KeepsAny(character, pieces, except: this))
            throw new ArgumentException(
                $"{character.ModelType} or its equipment is what the inventory keeps itself: change what {nameof(INLInventoryProvider.TryGetMonster)} gives.");
    }

    /// <summary>The piece on the character that is the same as this one, which may be an older copy.</summary>
    private static T? WornBy<T>(MonsterInstance character, T piece) where T : class => piece switch
    {
        // Postcards are matched by ModelType, the others by ID; among several slots the first
        // match counts.
        PostCardInstance x => character.PostCard?.ModelType == x.ModelType ? character.PostCard as T : null,
        AccessoryInstance x => character.MainAccessory?.ID == x.ID ? character.MainAccessory as T : null,
        SubAccessoryInstance x => character.SubAccessories?.FirstOrDefault(y => y?.ID == x.ID) as T,
        SpiritInstance x => character.Spirit?.FirstOrDefault(y => y?.ID == x.ID) as T,
        _ => null,
    };

    /// <summary>
    /// A null array counts as having no slots.
    /// </summary>
    private static bool HasSlot(object?[]? slots, int index) => index >= 0 && index < (slots?.Length ?? 0);

    /// <summary>
    /// Null means a unique piece. PutOn and PutBack choose by this between snapshots and amounts.
    /// </summary>
    private static string? CommonCategoryOf(object item) =>
        !EquipRules.IsCommon(item) ? null : item is AccessoryInstance ? InventoryCategory.CommonAccessory : InventoryCategory.CommonSubAccessory;
}
