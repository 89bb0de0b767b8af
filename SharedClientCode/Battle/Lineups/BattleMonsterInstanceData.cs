/*
 * Carries a monster's battle state by value, except that copies of the struct still share Mi and
 * the Buffs list.
 */
namespace Brindle.Battle;

public record struct BattleMonsterInstanceData
{
    /// <summary>The character itself, not a copy.</summary>
    public MonsterInstance Mi { get; set; }

    public List<BuffInstanceData> Buffs { get; set; }
    public long Hp { get; set; }
    public int TimeInBattle { get; set; }
    public int Kills { get; set; }
    public int Spirit { get; set; }
    public int Id { get; set; }
    public BattleStatTable CachedBattleStats { get; set; }
}
