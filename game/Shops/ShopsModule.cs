namespace Nightlore;

internal sealed class ShopsModule : IServiceModule
{
    public void Register(ServiceSlots slots) => slots.Singleton<ExchangeShopService>();
}
