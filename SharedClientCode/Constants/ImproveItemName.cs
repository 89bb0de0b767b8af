namespace Duskmere;

public enum ImproveItemName
{
    ExpSeed,
    PotentialDrinkC,
    PotentialDrinkB,
    PotentialDrinkA,
    LimBreakFruit,
    BottledHistoryLight,
    PeculiarDust,
    RarePeculiarDust,
    MaestroBrush,
    DragonEvoOrb,
    DivineEvoOrb,
    GemFragment,
}
