/*
 * Registers view models for the pages of specials. They are transient because a page ends its view
 * model when it is destroyed, so a shared one would reach the next page already ended.
 */
namespace Nightlore;

internal sealed class SpecialsModule : IServiceModule
{
    public void Register(ServiceSlots slots)
    {
        slots.TransientViewModel<SpecialExchangeShopViewModel>();
        slots.TransientViewModel<FlowerExchangeShoViewModel>();
        slots.TransientViewModel<FountainShopViewModel>();
        slots.TransientViewModel<EggSpecialViewModel>();
        slots.TransientViewModel<LimitedMissionViewModel>();
        slots.TransientViewModel<TimedCumulativeBonusViewModel>();
        slots.TransientViewModel<MaestroSpecialViewModel>();
        slots.TransientViewModel<OwnCharBonusViewModel>();
        slots.TransientViewModel<IAPTrackViewModel>();
    }
}
