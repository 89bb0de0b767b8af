using System.Diagnostics.CodeAnalysis;
using Brindle.Battle;
using Duskmere;

namespace Nightlore;

/// <summary>Finds characters that somebody owns, and knows how characters grow.</summary>
public interface IMonsterInstanceDataProvider
{
    bool TryGetMonsterInstance(string? uid, string modelType, [NotNullWhen(true)] out MonsterInstance? instance);
    void StoreMonsterInstance(string? uid, string modelType, MonsterInstance instance);
    long MonsterInstanceXPAtLevel(int level);
    int MonsterInstanceLevel(long xp, int levelOverride = 0);
}

/// <summary>Asked before the player chooses a name, and for the name when it is chosen.</summary>
public interface IPlayerNameInputHandler
{
    bool CanShowName();
    string GetPlayerFirstName();
}
