/*
 * Lists what daily missions can ask for. MissionsClient counts progress by task, not by mission,
 * so daily missions with the same task share one count and differ in their Goal.
 */
namespace Duskmere;

public enum DailyMissionTask
{
    DailyLogin,
    GuildLogin,
    Investigate,
    MainTowerChallenge,
    Camp,
    CharPotIncrease,
    CharLevelIncrease,
    PeculiarLevelIncrease,
    ArenaFightOnce,
    RaidBattleOnce,
    CampusFacilityLevelUp,
    CampusReportLevelUp,
    Fish,
    /// <summary>
    /// The numbers come from the position: the six tiers are 13 to 18, and a member inserted above
    /// would shift them.
    /// </summary>
    IAPTier1,
    IAPTier2,
    IAPTier3,
    IAPTier4,
    IAPTier5,
    IAPTier6,
    DailyVIPEarned,
    MissionTask,
    NotificationActivated,
    VisitCampus,
    DailyTotalStonesBought,
}
