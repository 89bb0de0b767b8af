namespace Nightlore;

internal sealed class HousesModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<HouseService>();
}
