namespace Brindle.Battle;

/// <summary>One step of an upgrade track: what a piece of equipment gives there, costs to get there and sells for.</summary>
public sealed class EquipablePreset
{
    public int Evolution { get; set; }
    public int Level { get; set; }
    public string Set { get; set; } = null!;

    public string? UpgradeTicket { get; set; }
    public int UpgradeTicketCount { get; set; }
    public string? Track { get; set; }

    public float BaseStat { get; set; }
    public float LinkBaseStat { get; set; }
    public float StatOne { get; set; }
    public float StatTwo { get; set; }
    public float LinkBoost { get; set; }
    public float ExtraBoost { get; set; }

    public int MaestroBrush { get; set; }
    public int Gold { get; set; }
    public int RarePeculiarDust { get; set; }
    public int DragonEvoOrb { get; set; }
    public int DivineEvoOrb { get; set; }

    public int SellVariable { get; set; }
    public int SellDivineEvoOrb { get; set; }
    public int SellArcaneLight { get; set; }
    public int SellGold { get; set; }
}
