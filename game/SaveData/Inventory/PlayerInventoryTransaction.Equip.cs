/*
 * Moves equipment, spirits and gems between the inventory and a copy of a character, recording
 * each change as a snapshot in the transaction. The public methods pick the slot and pass it to
 * PutOn, TakeOff or ChangeGem, which do the checks and the bookkeeping; Settle then turns their
 * result into the return value and may dispose the transaction. Callers must pass a clone of the
 * stored character, which RequireOwnCopy enforces by throwing. Common accessories are counted by
 * amount, while other pieces are deleted from the inventory when worn and written back when taken
 * off.
 */
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Equipment that goes on characters and comes off. See <see cref="INLInventoryTransactionEquip"/>.</summary>
public sealed partial class PlayerInventoryTransaction
{
    private const int GemSlots = MonsterInstance.MAX_GEMS_IN_ANYTHING;

    public bool Equip(MonsterInstance? instance, PostCardInstance? postcard, bool disposeOnFailure) =>
        Settle(PutOn(instance, postcard, instance?.PostCard, x => instance!.PostCard = x), disposeOnFailure);

    public bool Equip(MonsterInstance? instance, AccessoryInstance? accessory, bool disposeOnFailure) =>
        Settle(PutOn(instance, accessory, instance?.MainAccessory, x => instance!.MainAccessory = x), disposeOnFailure);

    /// <exception cref="APIClientException">The piece is too far above the player's rank.</exception>
    public bool Equip(MonsterInstance? instance, SubAccessoryInstanceDetails? subAccessoryDetails, int index, bool disposeOnFailure)
    {
        // Thrown before anything changes and whatever disposeOnFailure says, so the transaction is
        // not disposed here. Null details pass this check and make PutOn return false.
        if (subAccessoryDetails is { CanEquip: false })
        {
            throw new APIClientException(
                $"Should not equip accessories that are more than {Tables.ADDED_MARGIN_TO_EQUIPABLE_LEVEL_CAP} levels above the user", "LevelTooLowToEquipSubAccessory");
        }
        // A character without an array gets one with empty slots, so that the assignment in the
        // lambda below reaches the character. Without a character, slots stays null and HasSlot
        // refuses it.
        var slots = instance is null ? null : instance.SubAccessories ??= new SubAccessoryInstance?[SubAccessoryInstance.MAX_SUBACCESSORY_SLOTS];
        // HasSlot has to come first: slots![index] is evaluated before PutOn is entered, and would
        // throw on a null array or a bad index.
        return Settle(HasSlot(slots, index) && PutOn(instance, subAccessoryDetails?.Instance, slots![index], x => slots[index] = x), disposeOnFailure);
    }

    public bool Equip(MonsterInstance? instance, SpiritInstance? spirit, int index, bool disposeOnFailure)
    {
        var slots = instance is null ? null : instance.Spirit ??= new SpiritInstance?[SpiritInstance.MAX_SPIRITS_SLOTS];
        return Settle(HasSlot(slots, index) && PutOn(instance, spirit, slots![index], x => slots[index] = x), disposeOnFailure);
    }

    public bool Unequip(MonsterInstance? instance, PostCardInstance? postcard, bool disposeOnFailure, bool dontCreateMonSnapshot = false) =>
        Settle(TakeOff(instance, postcard, instance?.PostCard, () => instance!.PostCard = null, dontCreateMonSnapshot), disposeOnFailure);

    public bool Unequip(MonsterInstance? instance, AccessoryInstance? mainAccessory, bool disposeOnFailure, bool dontCreateMonSnapshot = false) =>
        Settle(TakeOff(instance, mainAccessory, instance?.MainAccessory, () => instance!.MainAccessory = null, dontCreateMonSnapshot), disposeOnFailure);

    public bool Unequip(MonsterInstance? instance, SubAccessoryInstance? subAccessory, int index, bool disposeOnFailure, bool dontCreateMonSnapshot = false)
    {
        // No array is created here: a character without one has nothing to take off, and the
        // result is false.
        var slots = instance?.SubAccessories;
        return Settle(HasSlot(slots, index) && TakeOff(instance, subAccessory, slots![index], () => slots[index] = null, dontCreateMonSnapshot), disposeOnFailure);
    }

    public bool Unequip(MonsterInstance? instance, SpiritInstance? spirit, int index, bool disposeOnFailure, bool dontCreateMonSnapshot = false)
    {
        var slots = instance?.Spirit;
        return Settle(HasSlot(slots, index) && TakeOff(instance, spirit, slots![index], () => slots[index] = null, dontCreateMonSnapshot), disposeOnFailure);
    }

    /// <summary>
    /// The single | makes both halves run. With || the spirits would stay on as soon as one piece
    /// of equipment came off.
    /// </summary>
    public bool UnequipAll(MonsterInstance? instance, bool disposeOnFailure) => UnequipMany(instance, disposeOnFailure, x => TakeOffEquipment(x) | TakeOffSpirits(x));

    public bool UnequipAllEquipment(MonsterInstance? instance, bool disposeOnFailure) => UnequipMany(instance, disposeOnFailure, TakeOffEquipment);

    public bool UnequipAllSpirits(MonsterInstance? instance, bool disposeOnFailure) => UnequipMany(instance, disposeOnFailure, TakeOffSpirits);

    public bool Equip(MonsterInstance? instance, CommonEquipable? equipable, Gem gem, int index, bool disposeOnFailure) =>
        Settle(ChangeGem(instance, equipable, index, gem.Name), disposeOnFailure);

    public bool UnequipGem(MonsterInstance? instance, CommonEquipable? equipable, int index, bool disposeOnFailure) =>
        Settle(ChangeGem(instance, equipable, index, ""), disposeOnFailure);

    public bool MergeSpirit(MonsterInstance? instance, SpiritInstance spiritToUpgrade, SpiritInstance?[] spiritsToSacrifice, bool disposeOnFailure)
    {
        var sacrificed = spiritsToSacrifice.OfType<SpiritInstance>().ToArray();
        // Comes before the sum, which reads Spirit of those without experience.
        foreach (var spirit in sacrificed)
            spirit.CacheSingletonIfNeeded(inventoryProvider.Models);
        // A spirit with experience gives exactly that, one without gives the merge value of its
        // rarity. Two spirits with 300 and 0 thus give 300 plus that value. The sum is taken
        // before the loop below sets any experience to 0.
        var gained = sacrificed.Sum(static x => x.Xp != 0 ? x.Xp : x.Spirit!.Rarity.GetMergeXp());
        if (instance is null || gained < 1)
            return Settle(false, disposeOnFailure);
        // The upgraded spirit is changed in place, so it must not be one that the stored character
        // wears.
        RequireOwnCopy(instance, spiritToUpgrade);
        foreach (var spirit in sacrificed)
        {
            // One with experience gives that away and stays; one without is used up.
            if (spirit.Xp == 0)
                CreateDeleteSnapshot(spirit);
            else
                CreateSnapshot(spirit).Xp = 0;
        }
        spiritToUpgrade.Xp += gained;
        CreateSnapshot(instance);
        return true;
    }

    /// <summary>
    /// Passes the result through. Only a failure disposes the transaction, and only when the caller
    /// asked for it, so a caller with several steps can pass false and decide at the end.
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
        // The same common accessory is already worn, so nothing is counted or recorded. Taking one
        // and returning one would leave the amount as it was.
        if (IsCommon(item) && worn is not null && KeyOf(worn) == KeyOf(item))
            return true;
        if (!inventoryProvider.TryGetOwned<T>(KeyOf(item), out _))
            return false;

        // A piece with its own id leaves the inventory as a whole; of a common one, a single unit
        // is used. When Consume refuses, the character still wears what it wore.
        if (CommonCategoryOf(item) is not { } category)
            CreateDeleteSnapshot(item);
        else if (!Consume(category, KeyOf(item), 1))
            return false;
        // The former piece goes back only once the new one has been taken. Exchanging one common
        // accessory for another lowers the new amount by 1 and raises the old by 1.
        if (worn is not null)
            PutBack(worn);
        wear(CopyOf(item));
        CreateSnapshot(character);
        return true;
    }

    private bool TakeOff<T>(MonsterInstance? character, T? item, T? worn, Action clear, bool dontCreateMonSnapshot) where T : class
    {
        if (character is null || item is null || worn is null || !inventoryProvider.TryGetMonster(character.ModelType, out _))
            return false;
        // PutOn removes a piece with its own id from the inventory, so one that is still found
        // there doesn't count as worn. Common ones are exempt, because more of the same may well
        // be in stock.
        if (!IsCommon(item) && inventoryProvider.TryGetOwned<T>(KeyOf(item), out _))
            return false;
        RequireOwnCopy(character);
        // What goes back is the piece in the slot; item only has to exist and pass the check
        // above.
        PutBack(worn);
        clear();
        // Skipped when several pieces come off in a row: UnequipMany then records the character
        // once, after the last of them.
        if (!dontCreateMonSnapshot)
            CreateSnapshot(character);
        return true;
    }

    /// <summary>
    /// The reverse of the taking in PutOn: a common accessory raises its amount by 1, another piece
    /// is recorded as owned again.
    /// </summary>
    private void PutBack<T>(T item) where T : class
    {
        if (CommonCategoryOf(item) is { } category)
            ReturnAmount(category, KeyOf(item), 1);
        else
            CreateSnapshot(item);
    }

    private bool UnequipMany(MonsterInstance? character, bool disposeOnFailure, Func<MonsterInstance, bool> takeOff)
    {
        // False also when the character wears nothing of the kind, which then counts as a failure
        // for Settle.
        var isDone = character is not null && takeOff(character);
        if (isDone)
            CreateSnapshot(character!);
        return Settle(isDone, disposeOnFailure);
    }

    private bool TakeOffEquipment(MonsterInstance x)
    {
        // An empty slot makes Unequip return false. That is normal here, so disposeOnFailure is
        // false and one empty slot can't end the whole transaction. The results are joined with |,
        // so each slot is tried and one success is enough.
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
        // Null matches none of these types, so a missing piece throws as well, even when the
        // character is null.
        if (equipable is not (PostCardInstance or AccessoryInstance or SubAccessoryInstance))
            throw new ArgumentException("Can't equip gems on this CommonEquipable");
        if (character is null || index is < 0 or >= GemSlots)
            return false;
        RequireOwnCopy(character, equipable);
        // Works on a copy filled up with empty names to GemSlots, so that each index is a valid
        // socket. A piece without a list starts with empty sockets only.
        List<string> gems = [.. equipable.Gems ?? []];
        while (gems.Count < GemSlots)
            gems.Add("");
        var former = gems[index] ?? "";
        // Putting in the gem that is already there costs nothing, but still succeeds and records
        // the character.
        if (former != gem)
        {
            // The new gem is paid for before the former one is returned. If it isn't in stock, the
            // method leaves with the piece unchanged, since only the local list was touched.
            if (gem.Length > 0 && !Consume(InventoryCategory.FreeGems, gem, 1))
                return false;
            if (former.Length > 0)
                ReturnAmount(InventoryCategory.FreeGems, former, 1);
            gems[index] = gem;
        }
        equipable.Gems = gems;
        CreateSnapshot(character);
        return true;
    }

    /// <summary>What the server told changes only by the server's word. If a promise went into it, a refusal could not take it back.</summary>
    /// <param name="worn">A piece that will change, too.</param>
    private void RequireOwnCopy(MonsterInstance character, object? worn = null)
    {
        // With no stored character of this model there is nothing to protect.
        if (PlayerDataService.MonsterData.GetValueOrDefault(character.ModelType) is not { } stored)
            return;
        // Everything the stored character wears, because a copy of the character could still share
        // a piece with it. Only callers that change a piece itself pass worn: those for gems and
        // for spirit experience.
        object?[] kept = [stored.PostCard, stored.MainAccessory, .. stored.SubAccessories ?? [], .. stored.Spirit ?? []];
        if (character == stored || (worn is not null && kept.Contains(worn)))
            throw new ArgumentException($"{character.ModelType} is the stored character itself: change a {nameof(ModelInstanceCloneExtension.DeepClone)} of it.");
    }

    /// <summary>
    /// A missing array counts as one of length 0, so each index is refused.
    /// </summary>
    private static bool HasSlot(object?[]? slots, int index) => index >= 0 && index < (slots?.Length ?? 0);

    private static bool IsCommon(object item) => CommonCategoryOf(item) is not null;

    /// <summary>Common accessories have no id of their own.</summary>
    private static string? CommonCategoryOf(object item) => item switch
    {
        AccessoryInstance accessory when accessory.ID == accessory.ModelType => InventoryCategory.CommonAccessory,
        SubAccessoryInstance accessory when accessory.ID == accessory.ModelType => InventoryCategory.CommonSubAccessory,
        _ => null,
    };
}
