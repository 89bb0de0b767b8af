namespace Brindle.Battle;

/// <summary>The first four are base stats, the other six are derived from them.</summary>
public enum BattleStats
{
    Strength,
    Vitality,
    WillPower,
    Intelligence,
    HP,
    Atk,
    PAtk,
    PDef,
    MAtk,
    MDef,
}
