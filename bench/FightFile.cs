using Brindle.Battle;

namespace Nightlore.Bench;

/// <summary>Two lineups and a seed, as <c>battle FILE</c> reads them.</summary>
public sealed class FightFile
{
    public int Seed { get; set; }
    public BattleLineup? Team1 { get; set; }
    public BattleLineup? Team2 { get; set; }
}
