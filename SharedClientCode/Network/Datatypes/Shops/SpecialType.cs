namespace Duskmere;

public enum SpecialType
{
    BeginnerFountain = 2,
    TimedCumulative = 3,
    ImprovingEgg = 4,
    ExchangeShop = 5,
    LimitedMissionPage = 7,
    MiscellaneousSchedule = 8,
}
