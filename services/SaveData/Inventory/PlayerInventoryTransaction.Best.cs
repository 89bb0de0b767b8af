/*
 * Tries equipment on a stripped copy of the character, compares the power this gives and puts the
 * winner on the real one. FindBest does so for postcards and accessories, whose winner goes
 * through the Equip methods. Spirits have a search of their own, since rarity counts before power
 * and no stat may repeat, and it writes its snapshots itself. The EquipAll methods run several
 * searches that may fail without ending the transaction, and EquipMany settles the joint result
 * once.
 */
using Brindle.Battle;

namespace Nightlore;

/// <summary>Finds the equipment that makes a character strongest. Every piece is weighed alone, on the bare character.</summary>
public sealed partial class PlayerInventoryTransaction
{
    public bool EquipBestAvailablePostcard(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure)
    {
        // Asks for free cards only, not for those that characters wear.
        var best = FindBest(
            instance, instance?.PostCard, inventoryProvider.GetPostCards(includeEquipped: false),
            static (x, postCard) => x.PostCard = postCard,
            (x, postCard) => new PostCardInstanceDetails(Player.Rank, x, postCard, modelProvider));
        // Cards are compared by ModelType: a free one of the kind already worn changes nothing and
        // counts as a failure. The instance can't be null after the first check, as FindBest
        // returns null for a null character.
        return best is null || best.ModelType == instance!.PostCard?.ModelType ? Settle(false, disposeOnFailure) : Equip(instance, best, disposeOnFailure);
    }

    public bool EquipBestAvailableMainAccessory(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure)
    {
        // Common accessories compete too; for them Equip consumes one of the amount instead of
        // deleting a free piece.
        var best = FindBest(
            instance, instance?.MainAccessory, inventoryProvider.GetAccessories(),
            static (x, accessory) => x.MainAccessory = accessory,
            (x, accessory) => new MainAccessoryInstanceDetails(Player.Rank, x, accessory, modelProvider));
        return best is null ? Settle(false, disposeOnFailure) : Equip(instance, best, disposeOnFailure);
    }

    public bool EquipBestAvailableSubAccessory(
        MonsterInstance? instance, SubAccessoryType type, int index, IModelMultiContainerProvider modelProvider, bool disposeOnFailure)
    {
        // The trial wears the candidate in the chosen slot and leaves the other one empty, so the
        // piece worn there has no influence. A missing or short array counts as nothing worn.
        var best = FindBest(
            instance, instance?.SubAccessories?.ElementAtOrDefault(index), inventoryProvider.GetSubAccessories().Where(x => x.SubAccessory!.Type == type),
            (x, accessory) => x.SubAccessories = index == 0 ? [accessory, null] : [null, accessory],
            (x, accessory) => new SubAccessoryInstanceDetails(Player.Rank, x, accessory, modelProvider));
        // FindBest checked CanEquip on the trial. The details are made anew for the real
        // character, because Equip checks them again and throws if the piece can't be worn.
        return best is null
            ? Settle(false, disposeOnFailure)
            : Equip(instance, new SubAccessoryInstanceDetails(Player.Rank, instance, best, modelProvider), index, disposeOnFailure);
    }

    /// <summary>The rarest ones, and among those the strongest; never two of one stat.</summary>
    public bool EquipBestAvailableSpirits(MonsterInstance? instance, bool disposeOnFailure)
    {
        if (instance is null || !inventoryProvider.TryGetMonster(instance.ModelType, out _))
            return Settle(false, disposeOnFailure);
        RequireOwnCopy(instance);
        var held = (instance.Spirit ?? []).OfType<SpiritInstance>().ToArray();
        // Worn spirits compete with the free ones. The order by ID settles ties: a later spirit
        // must be better, not equal, to replace an earlier one.
        var candidates = inventoryProvider.GetSpirits().Concat(held).OrderBy(static x => x.ID, StringComparer.CurrentCulture).ToList();
        var trial = WithoutEquipment(instance);
        // The trial and this variable share one array, so filling a slot below changes what
        // PowerOf measures. Spirits chosen for earlier slots stay on and count in the power of the
        // next.
        var chosen = trial.Spirit = new SpiritInstance?[SpiritInstance.MAX_SPIRITS_SLOTS];
        for (var slot = 0; slot < chosen.Length; slot++)
        {
            SpiritInstance? best = null;
            (SpiritRarity Rarity, long Power) bestWorth = (SpiritRarity.R1, 0);
            foreach (var candidate in candidates)
            {
                candidate.CacheSingletonIfNeeded(inventoryProvider.Models);
                // The current slot is empty at this point, so the candidate is compared only with
                // the picks for earlier slots.
                if (chosen.Any(x => x?.Spirit!.Stat == candidate.Spirit!.Stat))
                    continue;
                chosen[slot] = candidate;
                var worth = (candidate.Spirit!.Rarity, PowerOf(trial));
                // Emptied again, or the next candidate with the same stat would be skipped as a
                // duplicate.
                chosen[slot] = null;
                // Rarity is compared first and power only on a tie: a higher rarity with power 500
                // beats a lower one with 900. An R1 spirit needs a power above 0 to be taken.
                if (worth.CompareTo(bestWorth) > 0)
                    (best, bestWorth) = (candidate, worth);
            }
            chosen[slot] = best;
            if (best is not null)
                candidates.Remove(best);
        }

        // Compared slot by slot, so the same spirits in another order count as a change.
        if (Enumerable.Range(0, chosen.Length).All(i => chosen[i]?.ID == instance.Spirit?.ElementAtOrDefault(i)?.ID))
            return Settle(false, disposeOnFailure);
        // With A and B worn and B and C chosen, A gets a snapshot and is free again, C gets a
        // delete snapshot and is free no longer, and B needs neither.
        foreach (var spirit in held.Except(chosen))
            CreateSnapshot(spirit!);
        foreach (var spirit in chosen.Except(held).OfType<SpiritInstance>())
            CreateDeleteSnapshot(spirit);
        // New copies in a new array, detached from the trial; they must be in place before the
        // character's snapshot is made.
        instance.Spirit = [.. chosen.Select(static x => x?.Copy())];
        CreateSnapshot(instance);
        return true;
    }

    /// <summary>
    /// The single | runs both parts even if the first succeeds. The inner calls don't dispose, so a
    /// search without a better piece leaves the transaction open for the rest.
    /// </summary>
    public bool EquipAll(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure) =>
        EquipMany(instance, disposeOnFailure, x => PutOnBestEquipment(x, modelProvider) | EquipBestAvailableSpirits(x, false));

    public bool EquipAllEquipment(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure) =>
        EquipMany(instance, disposeOnFailure, x => PutOnBestEquipment(x, modelProvider));

    public bool EquipAllSpirits(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure) =>
        EquipMany(instance, disposeOnFailure, x => EquipBestAvailableSpirits(x, false));

    /// <summary>
    /// Each search starts from a bare character, so a piece put on by one doesn't sway the next.
    /// True if at least one of the four changed something.
    /// </summary>
    private bool PutOnBestEquipment(MonsterInstance x, IModelMultiContainerProvider modelProvider) =>
        EquipBestAvailablePostcard(x, modelProvider, false)
        | EquipBestAvailableMainAccessory(x, modelProvider, false)
        | EquipBestAvailableSubAccessory(x, SubAccessoryType.Perf, 0, modelProvider, false)
        | EquipBestAvailableSubAccessory(x, SubAccessoryType.Broc, 1, modelProvider, false);

    private bool EquipMany(MonsterInstance? character, bool disposeOnFailure, Func<MonsterInstance, bool> equip)
    {
        if (character is null)
            return false;
        try
        {
            return Settle(equip(character), disposeOnFailure);
        }
        catch when (disposeOnFailure)
        {
            // An exception skips Settle, so the transaction is ended here before the exception
            // goes on. Without disposeOnFailure the filter doesn't match and the transaction stays
            // open.
            Dispose();
            throw;
        }
    }

    /// <summary>The strongest candidate, if it beats what is worn; the earlier one where two are equal.</summary>
    private T? FindBest<T>(
        MonsterInstance? character, T? worn, IEnumerable<T> candidates, Action<MonsterInstance, T> wear,
        Func<MonsterInstance, T, EquipmentInstanceDetails> detailsOf)
        where T : class
    {
        if (character is null)
            return null;
        var trial = WithoutEquipment(character);
        T? best = null;
        var bestPower = 0L;
        foreach (var candidate in candidates)
        {
            // Common pieces come as the same object again and again; comparing with the leader
            // saves weighing its repeats.
            if (candidate == best || !detailsOf(trial, candidate).CanEquip)
                continue;
            wear(trial, candidate);
            var power = PowerOf(trial);
            if (power > bestPower)
                (best, bestPower) = (candidate, power);
        }
        if (best is null || worn is null)
            return best;
        // The worn piece is weighed on the same bare trial, so the two powers can be compared. If
        // both give 1200, the result is null and the worn one stays.
        wear(trial, worn);
        return PowerOf(trial) < bestPower ? best : null;
    }

    private long PowerOf(MonsterInstance character)
    {
        // The trial gets other pieces between calls, so their models are looked up before the
        // power is asked for.
        character.CacheAllSingletonsIfNeeded(inventoryProvider.Models);
        return character.Power(Player.Rank, inventoryProvider.Models.BattleStatsProvider, null, 0, 0);
    }

    private static MonsterInstance WithoutEquipment(MonsterInstance character) =>
        new(character) { PostCard = null, MainAccessory = null, SubAccessories = null, Spirit = null };
}
