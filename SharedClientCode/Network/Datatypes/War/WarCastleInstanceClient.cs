namespace Duskmere;

public sealed class WarCastleInstanceClient
{
    public string Name { get; set; } = null!;
    public string? Owner { get; set; }

    /// <summary>Platoon keys, in the order in which they fight.</summary>
    public List<string>? DefendingPlatoons { get; set; }

    /// <summary>Platoon keys, in the order in which they fight.</summary>
    public List<string>? AttackingPlatoons { get; set; }

    public string? BeingAttackedBy { get; set; }

    /// <summary>The castle is protected until this time; 0 if it isn't.</summary>
    public long ReconquerAt { get; set; }

    public string? PreviousOwner { get; set; }
    public List<List<string>>? Log { get; set; }
    public WarBattleResult? LastBattle { get; set; }
    public int NumReplays { get; set; }
}
