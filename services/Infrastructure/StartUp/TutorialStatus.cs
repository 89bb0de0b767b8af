namespace Nightlore;

/// <summary>What the player has done of the tutorial, as kept in the client variable of this name.</summary>
public enum TutorialStatus
{
    None = 0,
    CharacterSelected = 1000,
    PrologueUnlocked = 1500,
    NameSet = 2000,
    PrologueDone = 3000,
    SummonTutorialDone = 4000,
    EquipPostCardDone = 5000,
    LevelUpDone = 5500,
    TeamDone = 6000,
    BuildDone = 7000,
    ReportDone = 8000,
    UpgradeDone = 9000,
    Upgrade2Done = 9005,
    Upgrade3Done = 9010,
    FlyingCatDone = 10000,
    BuildAnotherDone = 11000,
    LevelUpAnotherDone = 12000,
    PlaceAnotherDone = 12500,
    TowerDone = 13000,
    TowerSkipDone = 14000,
    TowerBonusDone = 15000,
    EndDone = 90000,
}

public enum CampusExtraTutorialStatus
{
    None = 0,
    GuildDone = 100,
    CampDone = 200,
    ArenaDone = 300,
    SecondWorkerDone = 400,
}

public enum TrainingExtraTutorialStatus
{
    None = 0,
    EquipAlldDone = 100,
}
