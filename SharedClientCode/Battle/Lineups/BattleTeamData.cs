namespace Brindle.Battle;

/// <summary>A team as it was when the packet that carries it was sent.</summary>
public record struct BattleTeamData
{
    public string? Id { get; set; }
    public bool Ai { get; set; }
    public List<BattleMonsterInstanceData> Reinforcements { get; set; }

    /// <summary>The four slots, with null for an empty one.</summary>
    public List<BattleMonsterInstanceData?> ActiveMonsters { get; set; }

    public List<BattleMonsterInstanceData> DeadMonsters { get; set; }
    public int Spirit { get; set; }
    public int PlayerRank { get; set; }
    public int WarWins { get; set; }
}
