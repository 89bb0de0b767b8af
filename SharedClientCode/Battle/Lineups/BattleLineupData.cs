namespace Brindle.Battle;

public sealed class BattleLineupData
{
    /// <summary>Names of <see cref="BattleMonsterData"/>, in lineup order.</summary>
    public List<string>? Monsters { get; set; }
}
