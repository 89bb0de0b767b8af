/*
 * Outcome of one fight between two platoons, kept by a castle as its LastBattle.
 */
namespace Duskmere;

public sealed class WarBattleResult
{
    /// <summary>Platoon key.</summary>
    public string Attacker { get; set; } = null!;

    /// <summary>Platoon key.</summary>
    public string Defender { get; set; } = null!;

    /// <summary>
    /// Stored here because TakeDeath sets a platoon's own Kills back to 0.
    /// </summary>
    public int AttackerKillsAtTime { get; set; }
    public int DefenderKillsAtTime { get; set; }
    public bool AttackerWon { get; set; }
}
