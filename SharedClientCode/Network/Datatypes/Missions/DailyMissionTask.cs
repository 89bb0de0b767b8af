namespace Duskmere;

public enum DailyMissionTask
{
    DailyLogin = 0,
    GuildLogin = 1,
    Investigate = 2,
    MainTowerChallenge = 3,
    Camp = 4,
    CharPotIncrease = 5,
    CharLevelIncrease = 6,
    PeculiarLevelIncrease = 7,
    ArenaFightOnce = 8,
    RaidBattleOnce = 9,
    CampusFacilityLevelUp = 10,
    CampusReportLevelUp = 11,
    Fish = 12,
    DailyVIPEarned = 19,
    MissionTask = 20,
    NotificationActivated = 21,
    VisitCampus = 22,
}
