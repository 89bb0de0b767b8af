/*
 * Lists what limited missions count; within each page, MissionsClient keeps one number per task.
 */
namespace Duskmere;

public enum LimitedMissionTask
{
    SpendStones,
    AccSummonSpendStones,
    PurchaseToday,
    BeginnerPurchaseToday,
    RaidStars,
}
