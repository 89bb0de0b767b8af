/*
 * Tells the kinds of limited offers apart; SpecialDetail carries one, with Extra for what that
 * kind needs besides.
 */
namespace Duskmere;

public enum SpecialType
{
    IAPTrack,
    IAPShop,
    BeginnerFountain,
    TimedCumulative,
    ImprovingEgg,
    ExchangeShop,
    IAPBonus,
    LimitedMissionPage,
    MiscellaneousSchedule,
    FirstTimePurchaseBonus,
}
