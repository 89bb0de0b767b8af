namespace Duskmere;

public enum LimitedMissionTask
{
    SpendStones = 0,
    AccSummonSpendStones = 1,
    RaidStars = 4,
}
