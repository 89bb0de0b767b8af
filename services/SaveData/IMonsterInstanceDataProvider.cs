using System.Diagnostics.CodeAnalysis;
using Brindle.Battle;

namespace Nightlore;

/// <summary>Finds characters that players own, and knows how characters grow.</summary>
public interface IMonsterInstanceDataProvider
{
    bool TryGetMonsterInstance(string? uid, string modelType, [NotNullWhen(true)] out MonsterInstance? instance);
    void StoreMonsterInstance(string? uid, string modelType, MonsterInstance instance);
    long MonsterInstanceXPAtLevel(int level);
    int MonsterInstanceLevel(long xp, int levelOverride = 0);
}
