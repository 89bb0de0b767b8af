using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>
/// Changes that the server has not confirmed yet: while it is open, everyone sees them. Disposing it takes them back, by which time the
/// server's answer has put the real ones in their place, or refused them.
/// </summary>
public interface INLInventoryTransaction : IInventoryTransaction, IDisposable
{
    List<IInventoryKey> GetSpendKeys(string category);
    List<IInventoryKey> GetAllSpendKeys();
    bool Consume(PackagePayout? packagePayout);
    void AddAmount(PackagePayout? packagePayout);
    bool Consume(CurrencyCost currencyCost);
    void AddAmount(CurrencyCost currencyCost);

    /// <summary>Shows a copy of the item as it is now in place of the stored one.</summary>
    T CreateSnapshot<T>(T value) where T : class;

    /// <summary>True for a deleted item as well: then there is no value.</summary>
    bool TryGetSnapshot<T>(string key, out T? owned) where T : class;
    T? GetSnapshot<T>(string key) where T : class;
    bool ClearSnapshot<T>(string key) where T : class;
    void GetSnapshotIDs<T>(ISet<string> owned) where T : class;

    /// <summary>Shows the item as gone from the player's free ones.</summary>
    void CreateDeleteSnapshot<T>(string key) where T : class;
    void CreateDeleteSnapshot<T>(T value) where T : class;

    /// <summary>Puts a gem into a socket. The piece must be a copy that the caller may change.</summary>
    bool Equip(MonsterInstance? instance, CommonEquipable? equipable, Gem gem, int index, bool disposeOnFailure);
    bool UnequipGem(MonsterInstance? instance, CommonEquipable? equipable, int index, bool disposeOnFailure);
}

/// <summary>
/// Puts equipment on a character and takes it off. The given character changes and must be a copy that the caller may change; false means
/// that nothing was done, and that the transaction is disposed if that was asked for.
/// </summary>
public interface INLInventoryTransactionEquip
{
    bool Equip(MonsterInstance? instance, PostCardInstance? postcard, bool disposeOnFailure);
    bool Equip(MonsterInstance? instance, AccessoryInstance? accessory, bool disposeOnFailure);
    bool Equip(MonsterInstance? instance, SubAccessoryInstanceDetails? subAccessoryDetails, int index, bool disposeOnFailure);
    bool Equip(MonsterInstance? instance, SpiritInstance? spirit, int index, bool disposeOnFailure);
    bool EquipBestAvailablePostcard(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure);
    bool EquipBestAvailableSpirits(MonsterInstance? instance, bool disposeOnFailure);
    bool EquipBestAvailableSubAccessory(
        MonsterInstance? instance, SubAccessoryType type, int index, IModelMultiContainerProvider modelProvider, bool disposeOnFailure);
    bool EquipBestAvailableMainAccessory(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure);
    bool EquipAll(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure);
    bool EquipAllEquipment(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure);
    bool EquipAllSpirits(MonsterInstance? instance, IModelMultiContainerProvider modelProvider, bool disposeOnFailure);
    bool Unequip(MonsterInstance? instance, AccessoryInstance? mainAccessory, bool disposeOnFailure, bool dontCreateMonSnapshot = false);
    bool Unequip(MonsterInstance? instance, SpiritInstance? spirit, int index, bool disposeOnFailure, bool dontCreateMonSnapshot = false);
    bool Unequip(MonsterInstance? instance, PostCardInstance? postcard, bool disposeOnFailure, bool dontCreateMonSnapshot = false);
    bool Unequip(MonsterInstance? instance, SubAccessoryInstance? subAccessory, int index, bool disposeOnFailure, bool dontCreateMonSnapshot = false);
    bool UnequipAll(MonsterInstance? instance, bool disposeOnFailure);
    bool UnequipAllEquipment(MonsterInstance? instance, bool disposeOnFailure);
    bool UnequipAllSpirits(MonsterInstance? instance, bool disposeOnFailure);
    bool MergeSpirit(MonsterInstance? instance, SpiritInstance spiritToUpgrade, SpiritInstance?[] spiritsToSacrifice, bool disposeOnFailure);
}
