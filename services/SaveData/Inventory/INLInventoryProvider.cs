using System.Diagnostics.CodeAnalysis;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>All that the player has, as the open transactions leave it.</summary>
public interface INLInventoryProvider : IInventoryProvider
{
    /// <summary>The caller disposes it once the server has answered, whether it accepted or refused.</summary>
    INLInventoryTransaction BeginTransaction(string? description);
    bool CanConsume(PackagePayout? packagePayout);
    bool CanConsume(CurrencyCost currencyCost);

    /// <summary>One transaction that spends what the given ones did; they are disposed. Snapshots don't go over.</summary>
    INLInventoryTransaction TransactionCombinedFrom(params INLInventoryTransaction[] toCombine);
    bool TryGetMonster(string id, [NotNullWhen(true)] out MonsterInstance? instance);
    bool TryGetPostCard(string id, [NotNullWhen(true)] out PostCardInstance? instance);
    bool TryGetAccessory(string id, [NotNullWhen(true)] out AccessoryInstance? instance);
    bool TryGetSubAccessory(string id, [NotNullWhen(true)] out SubAccessoryInstance? instance);
    bool TryGetSpirit(string id, [NotNullWhen(true)] out SpiritInstance? instance);
    IEnumerable<MonsterInstance> GetMonsters();
    IEnumerable<PostCardInstance> GetPostCards(bool includeEquipped);

    /// <summary>Common ones last, each as often as the player has it: the same object every time.</summary>
    IEnumerable<AccessoryInstance> GetAccessories();
    IEnumerable<SubAccessoryInstance> GetSubAccessories();
    IEnumerable<SpiritInstance> GetSpirits();
    bool TryGetOwned<T>(string key, [NotNullWhen(true)] out T? value) where T : class;
    IEnumerable<T> GetOwnedCollection<T, M>() where T : class, IModelInstance<M> where M : Model;

    /// <summary>Common accessories are always included, without asking the predicate.</summary>
    IEnumerable<T> GetFilteredCollection<T, M>(Func<T, bool> predicate) where T : class, IModelInstance<M> where M : Model;

    /// <summary>Whether the gem can be merged, and from how many gems of each level. The price is added to the package.</summary>
    (bool Possible, Dictionary<int, int> Used) GetGemsForMerge(Gem gem, PackagePayout costPackage);

    /// <summary>Adds the amount of every key of a category.</summary>
    void GetDict(string category, Dictionary<IInventoryKey, long> externalDict);
}
