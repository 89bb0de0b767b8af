using Brindle.Battle;

namespace Nightlore.Bench;

/// <summary>Two lineups and a seed: the format of the file for <c>battle FILE</c>.</summary>
public sealed class FightFile
{
    public int Seed { get; set; }
    public BattleLineup? Team1 { get; set; }
    public BattleLineup? Team2 { get; set; }
}
